import { expect, it } from "vitest";
import { asTd } from "../tdlib/testing/asTd.ts";
import { PeopleQuery } from "./PeopleQuery.ts";

const jose = {
  "@type": "user",
  usernames: { active_usernames: ["lima_jo", "sailor"] },
  phone_number: "4915112345678",
};

it.each([
  ["lima j", true],
  ["@lima_j", true],
  ["sail", true],
  ["https://t.me/lima_jo", true],
  ["t.me/sailor", true],
  ["+49 151 123", true],
  ["0151 1234-56 78", true],
  ["+49 (0) 151 12345678", true],
  ["٠١٥١١٢٣", true],
  ["jose 151", false],
  ["0152", false],
  ["t.me/ana", false],
])("José Lima is found by %j: %s", (text, isFound) => {
  expect(new PeopleQuery(text).likeness("José Lima", asTd(jose)) > 0).toBe(isFound);
});

it("who has a username is better than who only has such a name", () => {
  const query = new PeopleQuery("@sailor");
  expect(query.likeness("José Lima", asTd(jose))).toBeGreaterThan(query.likeness("Sailor Moon"));
});
