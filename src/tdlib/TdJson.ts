import type { TdObject } from "./TdObject.ts";

/** The names of a TDLib object's fields; of a union, those of each of its classes. */
export type NameIn<T> = T extends unknown ? Extract<keyof T, string> : never;
type ValueIn<T, K> = T extends unknown ? (K extends keyof T ? T[K] : never) : never;
type ObjectIn<V> = unknown extends V ? TdObject : Exclude<Extract<V, object>, readonly unknown[]>;
type ElementIn<V> = unknown extends V
  ? TdObject
  : NonNullable<V> extends readonly (infer E)[]
    ? Extract<E, object>
    : never;

/** Absent objects have no fields, so that one can read on through them. */
export type Maybe<T> = T | null | undefined;

/**
 * Accessors that read a field of a TDLib object as the type the caller needs. They answer undefined
 * when the key is absent or its value can't be that type, and take only names that the object's class has.
 */
export const TdJson = {
  str<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): string | undefined {
    const value = object?.[key];
    if (value === undefined || value === null) return undefined;
    if (typeof value !== "string") throw new TypeError(`"${key}" is not a text`);
    return value;
  },

  /** For numbers that fit a `number`: chat, message, user and file ids, dates, counts. */
  integer<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): number | undefined {
    return toInteger(object?.[key]);
  },

  /** For 64-bit ids: sticker sets, custom emoji, albums, chat order, web sessions. */
  int64<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): bigint | undefined {
    return toInt64(object?.[key]);
  },

  boolean<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): boolean | undefined {
    const value = object?.[key];
    if (typeof value === "boolean") return value;
    return typeof value === "number" ? value !== 0 : undefined;
  },

  dbl<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): number | undefined {
    const value = object?.[key];
    if (typeof value === "number") return value;
    return typeof value === "string" && decimalFraction.test(value) ? Number(value) : undefined;
  },

  obj<T extends TdObject, K extends NameIn<T>>(
    object: Maybe<T>,
    key: K,
  ): ObjectIn<ValueIn<T, K>> | undefined {
    const value = object?.[key];
    return isTdObject(value) ? (value as ObjectIn<ValueIn<T, K>>) : undefined;
  },

  /** The objects of a list; other elements are left out. */
  objects<T extends TdObject, K extends NameIn<T>>(
    object: Maybe<T>,
    key: K,
  ): ElementIn<ValueIn<T, K>>[] | undefined {
    const value = object?.[key];
    return Array.isArray(value) ? (value.filter(isTdObject) as ElementIn<ValueIn<T, K>>[]) : undefined;
  },

  integerArray<T extends TdObject>(object: Maybe<T>, key: NameIn<T>): number[] | undefined {
    return convertArray(object?.[key], toInteger);
  },

  /** The JSON text that TDLib reads: 64-bit ids become decimal texts. */
  encode(object: TdObject): string {
    try {
      return JSON.stringify(object);
    } catch {
      // It refuses a bigint. Few requests hold one, and a replacer would make all of them slow.
      return JSON.stringify(object, writeInt64);
    }
  },

  /**
   * The decoded object, or undefined for any other JSON value. Fails on text that isn't JSON. That the object is of
   * the class that the caller expects, is taken on trust.
   */
  decode<T = TdObject>(text: string): T | undefined {
    const value: unknown = JSON.parse(text);
    return isTdObject(value) ? (value as T) : undefined;
  },
};

export function isTdObject(value: unknown): value is TdObject {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

const decimal = /^\s*[+-]?\d+\s*$/;
const decimalFraction = /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i;

function toInteger(value: unknown): number | undefined {
  if (typeof value === "number") return Number.isFinite(value) ? Math.trunc(value) : undefined;
  if (typeof value === "bigint") return Number(value);
  return typeof value === "string" && decimal.test(value) ? Number(value) : undefined;
}

function toInt64(value: unknown): bigint | undefined {
  if (typeof value === "bigint") return value;
  if (typeof value === "number") return Number.isFinite(value) ? BigInt(Math.trunc(value)) : undefined;
  return typeof value === "string" && decimal.test(value)
    ? BigInt(value.trim().replace(/^\+/, ""))
    : undefined;
}

function convertArray<T>(value: unknown, convert: (element: unknown) => T | undefined): T[] | undefined {
  return Array.isArray(value)
    ? value.map(convert).filter((element): element is T & {} => element !== undefined)
    : undefined;
}

function writeInt64(_key: string, value: unknown): unknown {
  return typeof value === "bigint" ? value.toString() : value;
}
