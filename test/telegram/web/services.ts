import { geocoding } from "./geocoding.ts";
import { libreTranslate } from "./libreTranslate.ts";
import { lingva } from "./lingva.ts";
import { mapTiles } from "./mapTiles.ts";
import { myMemory } from "./myMemory.ts";
import { summary } from "./summary.ts";

export const services = { geocoding, libreTranslate, lingva, mapTiles, myMemory, summary };

export type ServiceName = keyof typeof services;
