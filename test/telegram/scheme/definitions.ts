import { secretConstructors } from "./secretConstructors.ts";
import { constructors, methods } from "./table.ts";

export interface Field {
  readonly name: string;
  readonly type: string;
  /** The field with the bits that tell whether this one is there, and its bit. */
  readonly flags?: string;
  readonly bit: number;
}

export interface Definition {
  readonly name: string;
  readonly id: number;
  readonly type: string;
  readonly fields: readonly Field[];
}

function define([name, line]: [string, string]): Definition {
  const [id = "", type = "", ...fields] = line.split(" ");
  return { name, id: Number.parseInt(id, 16), type, fields: fields.map(readField) };
}

function readField(text: string): Field {
  const [, name = "", flags, bit, type = ""] = /^(\w+):(?:(\w+)\.(\d+)\?)?(.+)$/.exec(text) ?? [];
  return { name, type, flags, bit: Number(bit) };
}

const all = [constructors, secretConstructors, methods].flatMap((table) => Object.entries(table)).map(define);

export const definitions: ReadonlyMap<string, Definition> = new Map(all.map((one) => [one.name, one]));
export const definitionsById: ReadonlyMap<number, Definition> = new Map(all.map((one) => [one.id, one]));
export const isMethod = (name: string): boolean => Object.hasOwn(methods, name);

export const vectorId = 0x1cb5c415;
export const trueId = 0x997275b5;
export const falseId = 0xbc799737;
export const packedId = 0x3072cfa1;
