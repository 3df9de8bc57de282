/*
 * Follows a look from capture through a link or payload and back into a controller. The first
 * group sends a whole look around, then sorts links into own and foreign ones by scheme, host and
 * path. The second feeds in payloads that must give undefined, and one of which only a part takes
 * effect. Each test builds the controllers and icon stubs it needs, so no state passes between
 * them.
 */
import { describe, expect, it } from "vitest";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { ThemeController } from "./ThemeController.ts";
import { ThemePack } from "./ThemePack.ts";

const domain = "zelk.example";

/**
 * A string goes in as it is, so that a case can hold what JSON.stringify would not write, such as
 * "{" or 1e999.
 */
function payload(json: unknown): string {
  return Buffer.from(typeof json === "string" ? json : JSON.stringify(json)).toString("base64url");
}

function appIcons() {
  return {
    selected: { key: "default" },
    async selectByKey(key: string) {
      // Replaces the object that capture reads, so a capture after apply shows the new key.
      this.selected = { key };
      return true;
    },
  };
}

describe("theme links", () => {
  it("carry the whole look", async () => {
    const theme = new ThemeController(new SnapshotPreferences());
    theme.mode = "dark";
    theme.interfaceScale = 1.25;
    theme.reduceTransparency = true;
    const pack = ThemePack.capture(theme, appIcons());
    const read = ThemePack.tryParseLink(pack.toShareLink(domain), domain);
    expect(read).toEqual(pack);

    const other = new ThemeController(new SnapshotPreferences());
    const icons = appIcons();
    await read!.apply(other, icons);
    expect(ThemePack.capture(other, icons)).toEqual(pack);
  });

  it("are written the way other installations read them", () => {
    const theme = new ThemeController(new SnapshotPreferences());
    const link = ThemePack.capture(theme, appIcons()).toShareLink(domain);
    // The order of the members is that of memberTypes, and 4278221567 is 0xff007aff.
    expect(Buffer.from(link.split("#")[1]!, "base64url").toString()).toBe(
      '{"v":1,"appearanceMode":"system","brandColor":4278221567,"chatWallpaperId":"aurora",' +
        '"fontScale":1,"interfaceScale":1,"showMessageMetaIndicators":true,"showMemberTags":false,' +
        '"circularGroupAvatars":true,"reduceTransparency":false,"appIconId":"default"}',
    );
  });

  const good = payload({ fontScale: 1.2 });
  it.each([
    [`https://zelk.example/theme#${good}`, true],
    [`http://www.ZELK.example/themes?d=${good}`, true],
    [`https://zelk.example/theme?d=nonsense#${good}`, true],
    [`zelk://theme?d=${good}`, true],
    ["zelk://theme?d=", false],
    [`zelk://other?d=${good}`, false],
    [`https://zelk.example/#${good}`, false],
    [`https://zelk.example.evil.test/theme#${good}`, false],
    [`https://notzelk.example/theme#${good}`, false],
    [`ftp://zelk.example/theme#${good}`, false],
    ["not a link", false],
  ])("%s", (link, isTheme) => {
    expect(ThemePack.tryParseLink(link, domain) !== undefined).toBe(isTheme);
  });

  it("of any domain are foreign to a build without one", () => {
    expect(ThemePack.tryParseLink(`https://zelk.example/theme#${good}`, "")).toBeUndefined();
  });
});

describe("payloads from elsewhere", () => {
  // 0xff has alpha 0, and it takes the valid appearanceMode beside it down with it. 1e999 parses
  // to Infinity.
  it.each([
    ["a colour by name", payload({ brandColor: "blue" })],
    ["a colour that can't be seen", payload({ brandColor: 0xff, appearanceMode: "dark" })],
    ["nothing of a look", payload({ v: 1, typ: "JWT" })],
    ["a number without end", payload('{"fontScale":1e999}')],
    ["a list", payload([1])],
    ["no JSON", payload("{")],
    ["no UTF-8", Buffer.from([0x22, 0xff, 0x22]).toString("base64url")],
    ["no Base64", "%%%"],
  ])("are refused: %s", (_, text) => {
    expect(ThemePack.tryParsePayload(text)).toBeUndefined();
  });

  it("are read with padding, and change only what they name and the program knows", async () => {
    // These 73 bytes leave one over after groups of three, so the text ends in "==".
    const padded = Buffer.from('{"fontScale":3,"chatWallpaperId":"beach","appearanceMode":"sepia","x":[]}');
    const theme = new ThemeController(new SnapshotPreferences());
    const icons = appIcons();
    await ThemePack.tryParsePayload(padded.toString("base64"))!.apply(theme, icons);
    // The pack hands on 3 as it is; the controller brings it down to 1.4.
    expect(theme).toMatchObject({ fontScale: 1.4, chatWallpaperId: "aurora", mode: "system" });
    expect(icons.selected.key).toBe("default");
  });
});
