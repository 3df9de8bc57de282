/*
 * Pins down which loosely typed fields the `TdJson` accessors convert, which they answer with
 * undefined and which make them throw.
 */
import { expect, test } from "vitest";
import { TdJson } from "./TdJson.ts";
import type { TdObject } from "./TdObject.ts";

const object: TdObject = {
  text: "12",
  real: -3.9,
  big: "9223372036854775807",
  word: "abc",
  yes: true,
  list: ["5", 6, "x", 7.2],
};

test("numbers arrive as numbers or texts", () => {
  const read = (key: string) => TdJson.integer(object, key);
  // -3.9 is cut towards zero, not rounded down to -4, and `true` doesn't pass for 1.
  expect(["text", "real", "word", "yes", "absent"].map(read)).toEqual([
    12,
    -3,
    undefined,
    undefined,
    undefined,
  ]);
  expect(TdJson.dbl({ a: "1.5" }, "a")).toBe(1.5);
  expect(TdJson.dbl({ a: "-1e-7" }, "a")).toBe(-1e-7);
  // `Number` alone would make 0 of the empty text and 16 of "0x10", so the pattern has to refuse
  // them first.
  for (const a of ["x", "", "0x10"]) expect(TdJson.dbl({ a }, "a")).toBeUndefined();
  expect(TdJson.integerArray(object, "list")).toEqual([5, 6, 7]);
  expect(TdJson.boolean({ a: 2 }, "a")).toBe(true);
  expect(TdJson.boolean({ a: "true" }, "a")).toBeUndefined();
});

test("64-bit ids keep every digit on the way in and out", () => {
  const big = TdJson.int64(object, "big");
  // A `number` would round this to 9223372036854775808.
  expect(big).toBe(9223372036854775807n);
  expect(TdJson.encode({ id: big })).toBe('{"id":"9223372036854775807"}');
});

test("lists keep their objects; a text field of another type is an error", () => {
  // `typeof` calls null and `[1]` objects too, yet both must be dropped.
  expect(TdJson.objects({ list: [{ a: 1 }, 5, null, [1], { b: 2 }] }, "list")).toEqual([{ a: 1 }, { b: 2 }]);
  expect(TdJson.obj({ a: [1] }, "a")).toBeUndefined();
  expect(() => TdJson.str({ a: 5 }, "a")).toThrow(TypeError);
});
