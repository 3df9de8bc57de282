import { describe, expect, it } from "vitest";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import { Country } from "./Country.ts";
import { formatAsYouType } from "./formatAsYouType.ts";
import { searchCountries } from "./searchCountries.ts";

describe("Country.match", () => {
  it.each([
    ["", undefined],
    ["0", undefined],
    ["1", "US"],
    ["14165550123", "CA"],
    ["12125550123", "US"],
    ["7", "RU"],
    ["77", "KZ"],
    ["77012345678", "KZ"],
    ["79161234567", "RU"],
    ["852", "HK"],
    ["8869", "TW"],
    ["86138", "CN"],
  ])("finds the country of %j", (digits, isoCode) => {
    expect(Country.match(digits)?.isoCode).toBe(isoCode);
  });
});

it("finds countries by name, own name, region code and calling code", () => {
  const found = (query: string) => searchCountries(query).map((country) => country.isoCode);
  expect(found("Germ")).toEqual(["DE"]);
  expect(found("Deutschl")).toEqual(["DE"]);
  expect(found("日本")).toEqual(["JP"]);
  expect(found("germany")).toEqual(["DE"]);
  expect(found("COTE D")).toEqual(["CI"]);
  expect(found("espana")).toEqual(["ES"]);
  expect(found("españa")).toEqual(["ES"]);
  expect(found("de")).toContain("DE");
  for (const query of ["한국", "korea", "韓国"]) expect(found(query)).toContain("KR");
  expect([found("USA"), found("Holland")]).toEqual([["US"], ["NL"]]);
  expect(found("٤٩")).toContain("DE");
  expect(found("+86")).toEqual(["CN", "SI", "TW"]);
  expect(found("  ")).toHaveLength(166);
});

it.each([
  ["", "+"],
  ["+49 a", "+49"],
  ["4915112345678", "+49 1511 2345678"],
  ["1212555", "+1 212 555"],
  ["٤٩١٥١١", "+49 1511"],
  ["۹۸", "+98"],
])("groups %j while it is typed", (typed, shown) => {
  expect(formatAsYouType(typed)).toBe(shown);
});

it("draws the flag of a region", () => {
  expect(Country.match("49")?.flag).toBe("🇩🇪");
});

it("sorts countries as the language does", async () => {
  await currentLocalization.load({ language: "de" });
  const first = Country.sorted().slice(0, 3);
  await currentLocalization.load({ language: "en" });
  expect(first.map((country) => country.isoCode)).toEqual(["AF", "EG", "AL"]);
});
