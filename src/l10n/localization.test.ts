import { afterEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { installPlatform } from "../platform/Platform.ts";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { createTestPlatform } from "../platform/testing/createTestPlatform.ts";
import { AppLocaleController } from "./AppLocaleController.ts";
import { AppLocalizations } from "./AppLocalizations.ts";
import { AppStrings } from "./AppStrings.ts";
import { followCalendar } from "./calendar.ts";
import { currentLocalization } from "./currentLocalization.ts";
import { DateText } from "./DateText.ts";
import { dotted } from "./dotted.ts";
import { formatDate } from "./formats.ts";
import { type Locale, localeFromTag, localeToTag } from "./Locale.ts";
import { loadStringTable } from "./stringTables.ts";
import { isSupportedLocale, optionFor } from "./supportedLocales.ts";

const locale = (tag: string): Locale => localeFromTag(tag) ?? { language: "none" };

afterEach(() => currentLocalization.load(locale("en")));

describe("locales", () => {
  it.each([
    ["zh-TW", "zhHant", true],
    ["zh_hant_CN", "zhHant", true],
    ["zh-SG", "zhHans", true],
    ["zh", "zhHans", true],
    ["zh-Latn", "zhHans", false],
    ["en_US", "en", true],
    ["de-Latn-AT", "de", true],
    ["pt-BR", "en", false],
  ])("%s is shown in %s", (tag, key, isSupported) => {
    expect(optionFor(locale(tag)).key).toBe(key);
    expect(isSupportedLocale(locale(tag))).toBe(isSupported);
  });

  it("reads tags in any spelling, with today's codes for old ones", () => {
    expect(localeToTag(locale(" ZH_hant_tw "))).toBe("zh-Hant-TW");
    expect(localeToTag(locale("iw-BU"))).toBe("he-MM");
    expect([null, "", " ", "system", "-"].map(localeFromTag)).toEqual([null, null, null, null, null]);
  });
});

it("asks for all texts again when another day begins, also after a sleep", () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 28, 23, 50) });
  onTestFinished(() => void vi.useRealTimers());
  const days: string[] = [];
  const listening = currentLocalization.addListener(() => days.push(formatDate(Date.now())));
  followCalendar();
  vi.advanceTimersByTime(10 * 60_000);
  expect(days).toEqual(["3/29/2026"]);
  // Timers stood still meanwhile.
  vi.setSystemTime(new Date(2026, 3, 2, 8));
  vi.advanceTimersByTime(60_000);
  vi.advanceTimersByTime(60_000);
  expect(days).toEqual(["3/29/2026", "4/2/2026"]);
  listening.dispose();
});

it("asks again at once for what was told while the clock was wrong for a moment", () => {
  const now = new Date(2026, 11, 31, 12).getTime();
  vi.useFakeTimers({ now });
  onTestFinished(() => void vi.useRealTimers());
  followCalendar();
  vi.advanceTimersByTime(2000);
  const label = () => DateText.listLabel(now / 1000);
  const labels = [label()];
  const listening = currentLocalization.addListener(() => labels.push(label()));
  vi.setSystemTime(now + 24 * 3_600_000);
  expect(label()).toBe("2026/12/31");
  vi.setSystemTime(now);
  vi.advanceTimersByTime(1);
  expect(labels).toEqual(["12:00", "12:00"]);
  listening.dispose();
});

it("tells all times anew in another time zone", () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 28, 12) });
  onTestFinished(() => void vi.useRealTimers());
  onTestFinished(() => void vi.unstubAllEnvs());
  const time = () => formatDate(Date.now(), { timeStyle: "short", hourCycle: "h23" });
  const times = [time()];
  const listening = currentLocalization.addListener(() => times.push(time()));
  followCalendar();
  vi.stubEnv("TZ", "Asia/Tokyo");
  vi.advanceTimersByTime(10_000);
  expect(times).toEqual(["12:00", "21:00"]);
  listening.dispose();
});

describe("texts", () => {
  const english = new AppLocalizations(locale("en"));

  it("fills in placeholders, and leaves those that nobody names", () => {
    expect(english.t("aboutVersion", { value1: "2.0" })).toBe("Version 2.0");
    expect(english.t("aboutVersion")).toBe("Version {value1}");
    expect(english.t("chatUserTyping", { value1: "$& {value1}" })).toBe("$& {value1} is typing…");
  });

  it("keeps names apart from the words beside them", () => {
    const left = (value1: string, value2: string) =>
      english.t("chatUserRemovedFromGroup", { value1, value2 });
    expect(left("{value2}", "Ann")).toBe("{value2} removed Ann");
    expect(left("\u202eAnn", "Bo")).toBe("Ann removed Bo");
    expect(left("Ann", "אבי")).toBe("Ann removed \u2068אבי\u2069");
    // Else the whole sentence would run from right to left.
    expect(left("אבי", "Ann")).toBe("\u200e\u2068אבי\u2069 removed Ann");
  });

  it("keeps what stands side by side in its places", () => {
    expect(dotted("Ann", undefined, "3:20", "")).toBe("Ann · 3:20");
    expect(dotted("", "אבי")).toBe("אבי");
    expect(dotted("אבי", "3:20", "5 MB")).toBe("\u2068אבי\u2069 · \u20683:20\u2069 · \u20685 MB\u2069");
  });

  it("chooses the plural form by the count", () => {
    const members = (value1: string | number) => english.t("chatMemberCount", { value1 });
    expect([members(1), members("1"), members(0), members("1,201")]).toEqual([
      "1 member",
      "1 member",
      "0 members",
      "1,201 members",
    ]);
  });

  it.each([
    ["de", "de", "1.201 Stimmen"],
    ["ja", "ja", "1,201票"],
  ] as const)("writes counts as people do in %s", async (tag, key, text) => {
    await loadStringTable(key);
    expect(new AppLocalizations(locale(tag)).t("pollVoteCount", { value1: 1201 })).toBe(text);
  });

  it("falls back to the key itself", async () => {
    await loadStringTable("zhHant");
    const chinese = new AppLocalizations(locale("zh-HK"));
    expect(chinese.t("settingsLogOut")).toBe("登出");
    expect(chinese.t("JetBrains Mono" as string)).toBe("JetBrains Mono");
    expect(chinese.t("constructor" as string)).toBe("constructor");
  });

  it("names countries in each language", () => {
    expect(new AppLocalizations(locale("fr")).t("countryDE" as string)).toBe("Allemagne");
    expect(english.t("countryKR" as string)).toBe("South Korea");
    expect(english.t("countryHK" as string)).toBe("Hong Kong, China");
    expect(english.t("countryZZ" as string)).toBe("countryZZ");
  });
});

describe("AppLocaleController", () => {
  it.each([
    ["zh_TW", { language: "zh", script: "Hant" }],
    ["ru", null],
    ["system", null],
  ])("starts from the stored %s", (stored, picked) => {
    const controller = new AppLocaleController(new SnapshotPreferences({ "app.locale": stored }));
    expect(controller.locale).toEqual(picked);
  });

  it("stores and announces a change once, and forgets the choice again", () => {
    const preferences = new SnapshotPreferences();
    const controller = new AppLocaleController(preferences);
    const changed = vi.fn();
    controller.addListener(changed);

    controller.locale = locale("zh-HK");
    controller.locale = locale("zh-TW");
    expect(preferences.getString("app.locale")).toBe("zh-Hant");
    expect(changed).toHaveBeenCalledTimes(1);

    controller.locale = null;
    expect(preferences.containsKey("app.locale")).toBe(false);
  });

  it("shows the device's language, read as the host writes it, until another is picked", async () => {
    installPlatform(createTestPlatform({ device: { localeName: "zh_TW.UTF-8" } }));
    const controller = new AppLocaleController(new SnapshotPreferences());
    await controller.apply();
    expect(AppStrings.t("settingsLogOut")).toBe("登出");

    controller.locale = locale("zh-Hans");
    const slow = controller.apply();
    controller.locale = locale("en");
    await Promise.all([slow, controller.apply()]);
    expect(AppStrings.t("settingsLogOut")).toBe("Log Out");
  });
});
