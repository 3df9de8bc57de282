/*
 * Checks how an edited name is divided, with and without an earlier first name of two words.
 */
import { expect, test } from "vitest";
import { splitName } from "./splitName.ts";

const maryAnn = { first_name: "Mary Ann", last_name: "Smith" };
const nobody = { first_name: "", last_name: "" };

// "Mary Annabel" begins with "Mary Ann" but not as whole words, so there the first word counts.
test.each([
  ["Ann  Mary Smith", nobody, ["Ann", "Mary Smith"]],
  ["Ann", nobody, ["Ann", ""]],
  ["Mary Ann Jones", maryAnn, ["Mary Ann", "Jones"]],
  ["Mary Ann", maryAnn, ["Mary Ann", ""]],
  ["Mary Annabel Smith", maryAnn, ["Mary", "Annabel Smith"]],
  ["Bob Smith", maryAnn, ["Bob", "Smith"]],
])("%s", (edited, before, [first_name, last_name]) => {
  expect(splitName(edited, before)).toEqual({ first_name, last_name });
});
