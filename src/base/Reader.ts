import { isObject } from "./isObject.ts";

/** Gives a value of unknown origin as what it is, or fails when it is something else. */
export type Reader<T> = (value: unknown) => T;

type Fields<T> = { readonly [K in keyof T]-?: Reader<T[K]> };

const simple =
  <T>(type: string): Reader<T> =>
  (value) => {
    if (typeof value !== type) throw new TypeError(`There is no ${type}`);
    return value as T;
  };

const object: Reader<Readonly<Record<string, unknown>>> = (value) => {
  if (!isObject(value)) throw new TypeError("There is no object");
  return value;
};

/** Their errors name nothing of the value: it may be private. */
export const Reader = {
  text: simple<string>("string"),
  number: simple<number>("number"),
  flag: simple<boolean>("boolean"),
  object,

  oneOf:
    <const T>(...values: readonly T[]): Reader<T> =>
    (value) => {
      if (!values.includes(value as T)) throw new TypeError("It is none of what is known");
      return value as T;
    },

  optional:
    <T>(read: Reader<T>): Reader<T | undefined> =>
    (value) =>
      value === undefined || value === null ? undefined : read(value),

  list:
    <T>(read: Reader<T>): Reader<readonly T[]> =>
    (value) => {
      if (!Array.isArray(value)) throw new TypeError("There is no list");
      return value.map(read);
    },

  /** By names that aren't known. */
  record:
    <T>(read: Reader<T>): Reader<Readonly<Record<string, T>>> =>
    (value) => {
      for (const one of Object.values(object(value))) read(one);
      return value as Readonly<Record<string, T>>;
    },

  /** What else the object has stays in it. */
  fields:
    <T extends object>(fields: Fields<T>): Reader<T> =>
    (value) => {
      const given = object(value);
      for (const name of Object.keys(fields) as (keyof T & string)[]) fields[name](given[name]);
      return value as T;
    },

  /** Some of these fields, and no others: without them it would mean something else. */
  someOf:
    <T extends object>(fields: Fields<T>): Reader<Partial<T>> =>
    (value) => {
      for (const [name, one] of Object.entries(object(value))) {
        if (!(name in fields)) throw new TypeError(`Nobody knows "${name}"`);
        fields[name as keyof T](one);
      }
      return value as Partial<T>;
    },
};
