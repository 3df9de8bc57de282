import { summary } from "./summary.ts";

export const services = { summary };

export type ServiceName = keyof typeof services;
