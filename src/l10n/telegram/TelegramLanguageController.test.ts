/*
 * Runs the language controller against a scripted TDLib and reads the outcome through
 * `telegramText`, the way the program gets its texts. `started` prepares the answers and a
 * controller that is not yet running, so that a test can look at the state before `start` or
 * script other answers. The loaded texts live in the shared `packTexts`, which is emptied after
 * each test. The last group works with fake timers, because retries take minutes.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installPlatform } from "../../platform/Platform.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { telegramText } from "../telegramText.ts";
import { packTexts } from "./packTexts.ts";
import { TelegramLanguageController } from "./TelegramLanguageController.ts";

// `packTexts` outlives a controller, so without this the texts of one test would show up in the
// next.
afterEach(() => {
  packTexts.value = { packId: null, strings: new Map() };
});

const string = (key: string, value: string): TdObject => ({
  "@type": "languagePackString",
  key,
  value: { "@type": "languagePackStringValueOrdinary", value },
});

/**
 * `more` is spread last and so can replace any field. `is_beta` and `is_official` are absent
 * unless given there, which the controller treats like false.
 */
const info = (id: string, more: TdObject = {}): TdObject => ({
  "@type": "languagePackInfo",
  id,
  base_language_pack_id: "",
  name: id,
  native_name: id,
  plural_code: id.slice(0, 2),
  ...more,
});

const strings = (...list: TdObject[]): TdObject => ({ "@type": "languagePackStrings", strings: list });

/**
 * `packStrings` holds the strings by pack id; a pack that isn't in it answers with an empty list.
 * The preferences go in before the controller is made, because its constructor reads the stored
 * choice.
 */
async function started(packStrings: Record<string, TdObject[]>, preferences = {}) {
  const { client, library, platform } = await startTestClient({ preferences });
  installPlatform(platform);
  library
    .answer("setOption", { "@type": "ok" })
    .answer("getLocalizationTargetInfo", {
      "@type": "localizationTargetInfo",
      language_packs: [
        info("zh-hans"),
        info("fr"),
        info("de-beta", { is_beta: true }),
        info("de", { is_official: true }),
        info("en", { is_official: true }),
      ],
    })
    .answer("getLanguagePackStrings", (request) =>
      strings(...(packStrings[request.language_pack_id ?? ""] ?? [])),
    );
  const controller = new TelegramLanguageController(client, platform.preferences);
  return { controller, library, start: () => controller.start() };
}

describe("texts of a pack", () => {
  it("take the place of the program's own once every marker is filled", async () => {
    const { start } = await started({
      en: [
        string("ForwardedFrom", "Sent on from %1$s"),
        string("AutoDeleteTimerSet", "Gone in {user}"),
        string("ActionPinnedText", "un1 pinned a message"),
        string("AttachPhoto", "Photo"),
        string("Copy", " "),
        {
          "@type": "languagePackString",
          key: "Members",
          value: { "@type": "languagePackStringValuePluralized", one_value: "Member", other_value: "People" },
        },
      ],
    });
    // No pack is loaded before `start`, so this is the program's own text.
    expect(telegramText("chatInfoGroupMembers")).toBe("Group members");
    await start();

    // In a replacement string for `String.replace`, `$&` would insert the matched marker; a name
    // with these characters has to come out unchanged.
    expect(telegramText("messageBubbleForwardedFrom", { value1: "Ann $&" })).toBe("Sent on from Ann $&");
    // Without a value the pack's `%1$s` would stay open, so the program's own text is shown
    // instead.
    expect(telegramText("messageBubbleForwardedFrom")).toBe("Forwarded from {value1}");
    expect(telegramText("tdMessageAutoDeleteTimerChanged", { value1: "1 day" })).toBe("Gone in 1 day");
    expect(telegramText("tdMessageMessagePinned")).toBe("Pinned a message");
    expect(telegramText("composerImagePreview")).toBe("[Photo]");
    // The pack's text is a single space, which counts as no text.
    expect(telegramText("messageActionCopy")).toBe("Copy");
    expect(telegramText("chatInfoGroupMembers")).toBe("People");
  });

  // The pack's text has no marker here. Taking it would drop "Ann", so the program's own sentence
  // wins.
  it("never leave out a name that the program's own says", async () => {
    const { start } = await started({ en: [string("ForwardedFrom", "Forwarded from")] });
    await start();
    expect(telegramText("messageBubbleForwardedFrom", { value1: "Ann" })).toBe("Forwarded from Ann");
  });

  // The isolate characters U+2068 and U+2069 surround a name that is written in the other
  // direction than the sentence, so that its brackets stay in place. The last case needs none, and
  // shows that `%s` inside a name isn't taken for a marker.
  it.each([
    ["Sent on from %1$s", "דנה (עבודה)", "Sent on from \u2068דנה (עבודה)\u2069"],
    ["הועבר מאת %1$s", "Ann (work)", "הועבר מאת \u2068Ann (work)\u2069"],
    ["Sent on from %1$s", "100%s", "Sent on from 100%s"],
  ])("say a name as it is: %s, %s", async (text, value1, expected) => {
    const { start } = await started({ en: [string("ForwardedFrom", text)] });
    await start();
    expect(telegramText("messageBubbleForwardedFrom", { value1 })).toBe(expected);
  });

  // The stored id has spaces around it, which the controller trims. "置顶" is the glossary's own
  // term, while "拷贝" comes from its base pack "zh-hans".
  it("come from the base pack and the program's own terms for a glossary", async () => {
    const { start, library } = await started(
      { "zh-hans": [string("Copy", "拷贝")] },
      { "telegram.language_pack_id": " tovrel-zh-hans-glossary " },
    );
    await start();
    expect(telegramText("messageActionSetTodo")).toBe("置顶");
    expect(telegramText("messageActionCopy")).toBe("拷贝");
    // A glossary's id is never sent as `language_pack_id`.
    expect(library.requests("setOption").map((request) => request.name)).toEqual(["localization_target"]);
  });

  it("follow TDLib's updates of the active pack", async () => {
    const { start, library } = await started({ en: [string("Copy", "Duplicate")] });
    await start();
    const update = (language_pack_id: string, ...list: TdObject[]) =>
      library.push({ "@type": "updateLanguagePackStrings", language_pack_id, strings: list });

    // "fr" is neither the active pack nor its base, so nothing changes.
    update("fr", string("Copy", "Copier"));
    expect(telegramText("messageActionCopy")).toBe("Duplicate");
    update("en", string("Copy", "Copy this"));
    expect(telegramText("messageActionCopy")).toBe("Copy this");
    // A deleted string uncovers the program's own text, not the "Duplicate" that was loaded first.
    update("en", {
      "@type": "languagePackString",
      key: "Copy",
      value: { "@type": "languagePackStringValueDeleted" },
    });
    expect(telegramText("messageActionCopy")).toBe("Copy");

    library.clearSent();
    // An update without strings makes the controller load the whole pack again, which brings back
    // the scripted "Duplicate". That takes several requests, hence the polling.
    update("en");
    await expect.poll(() => telegramText("messageActionCopy")).toBe("Duplicate");
  });
});

// The scripted answer lists the packs in another order. "de" and "en" are official and come before
// "fr" and "zh-hans"; within each group the display name decides.
it("offers the glossaries, then official packs, then the others, without beta ones", async () => {
  const { controller, start } = await started({});
  await start();
  expect(controller.packs.map((pack) => pack.id)).toEqual([
    "tovrel-zh-hans-glossary",
    "tovrel-zh-hant-glossary",
    "de",
    "en",
    "fr",
    "zh-hans",
  ]);
});

it("uses the pack of the program's language until the user chooses one", async () => {
  const { controller, start } = await started({});
  await start();
  expect(controller.activePackId).toBe("en");
  await controller.syncAppLocale({ language: "zh", country: "TW" });
  expect(controller.activePackId).toBe("tovrel-zh-hans-glossary");
  await controller.setSelectedPack("fr");
  // While "fr" is chosen the new language is only remembered; it takes effect once the choice is
  // dropped below.
  await controller.syncAppLocale({ language: "de" });
  expect(controller.activePackId).toBe("fr");
  // Blank text counts as no choice, so the pack follows German, the language told last.
  await controller.setSelectedPack("  ");
  expect([controller.selectedPackId, controller.activePackId]).toEqual([null, "de"]);
});

describe("without an answer", () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  it("tries again after 15, 45 and 120 seconds, and from the start after a success", async () => {
    const { controller, start, library } = await started({});
    // Never settles, so only the controller's own limit of 20 seconds can end the request.
    const silence = () => new Promise<TdObject>(() => {});
    // First lets the open request run out, then checks that the retry begins at the exact
    // millisecond and not one before. A timeout leaves `lastError` null, as it will be tried
    // again.
    const expectRetryAfter = async (seconds: number) => {
      await vi.advanceTimersByTimeAsync(20_000);
      expect([controller.isLoading, controller.lastError]).toEqual([false, null]);
      await vi.advanceTimersByTimeAsync(seconds * 1000 - 1);
      expect(controller.isLoading).toBe(false);
      await vi.advanceTimersByTimeAsync(1);
      expect(controller.isLoading).toBe(true);
    };

    library.answer("getLocalizationTargetInfo", silence);
    void start();
    for (const seconds of [15, 45, 120]) await expectRetryAfter(seconds);

    library.answer("getLocalizationTargetInfo", { "@type": "localizationTargetInfo", language_packs: [] });
    // The third retry has already sent its request and still meets the silence: it runs out after
    // 20 seconds, and the delay stays at 120 seconds from then on. Only the retry after that gets
    // the new answer.
    await vi.advanceTimersByTimeAsync(20_000 + 120_000);
    expect(controller.activePackId).toBe("en");

    library.answer("getLocalizationTargetInfo", silence);
    void controller.refresh();
    // The success set the count back, so the first delay applies again.
    await expectRetryAfter(15);
    // Keeps the request that is still open from planning another retry.
    controller.dispose();
  });

  it("reports other failures and keeps what was loaded", async () => {
    const { controller, start, library } = await started({ en: [string("Copy", "Duplicate")] });
    await start();
    library.answer("getLanguagePackStrings", { "@type": "error", code: 400, message: "LANG_PACK_INVALID" });
    await controller.setSelectedPack("fr");
    expect(controller.lastError).toBe("Telegram refused it");
    expect(telegramText("messageActionCopy")).toBe("Duplicate");
    expect(controller.activePackId).toBe("en");
    // Longer than the longest retry delay, so a planned retry would have shown by now.
    await vi.advanceTimersByTimeAsync(200_000);
    expect(controller.isLoading).toBe(false);
  });
});
