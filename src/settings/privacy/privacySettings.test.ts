/*
 * Checks the kept privacy settings against a scripted library in place of Telegram's: how rules
 * become a visibility, what is sent on a choice, and which value holds when answers, refusals and
 * updates cross. Each test scripts the library's answers, opens the settings and then compares
 * what is shown with what was requested. Deferred answers keep a request open, so that other
 * things can happen before it ends.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ScriptedBindings } from "../../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { privacySettings } from "./privacySettings.ts";

const setting = { "@type": "userPrivacySettingShowStatus" } as const;
const rule = (name: string, more: object = {}) => ({ "@type": `userPrivacySettingRule${name}`, ...more });
const rulesOf = (...rules: object[]) => ({ "@type": "userPrivacySettingRules", rules });
/**
 * The exception used throughout: it concerns one user, so it must never decide the general
 * visibility.
 */
const friend = rule("AllowUsers", { user_ids: [7] });
const ok = { "@type": "ok" };
const refusal = { "@type": "error", code: 400, message: "The answer is no" };

let library: ScriptedBindings;
/**
 * Takes an answer or a promise of one, so that a test decides when and with what the loading ends.
 */
let open: (held: TdObject | Promise<TdObject>) => ReturnType<typeof privacySettings>;

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  open = (held) => {
    // Scripted before load is called, since loading sends this request.
    library.answer("getUserPrivacySettingRules", () => held);
    const settings = privacySettings(started.client.activeAccount, setting["@type"]);
    void settings.load();
    return settings;
  };
});

const tell = (...rules: object[]) =>
  library.push({ "@type": "updateUserPrivacySettingRules", setting, rules: rulesOf(...rules) });
/**
 * Unwraps the rules of each request in the order sent, so that a test can check their number,
 * order and content at once.
 */
const sentRules = () =>
  library.requests("setUserPrivacySettingRules").map(({ rules }) => (rules as { rules: object[] }).rules);

// With "RestrictUsers" before "AllowAll", the first is passed over as an exception and the second
// gives "everyone". With "RestrictAll" before the friend, the general rule is found first and
// gives "nobody". With only the friend, or with no rules, there is no general rule, and "nobody"
// is the fallback.
test.each([
  [[rule("AllowContacts")], "contacts"],
  [[rule("AllowContacts"), rule("RestrictAll")], "contacts"],
  [[rule("RestrictUsers", { user_ids: [7] }), rule("AllowAll")], "everyone"],
  [[rule("RestrictAll"), friend], "nobody"],
  [[friend], "nobody"],
  [[], "nobody"],
])("the first rule that fits everybody or the contacts holds: %j is %s", async (rules, visibility) => {
  const settings = open(rulesOf(...rules));
  await expect.poll(() => settings.shown?.visibility).toBe(visibility);
});

test("a choice keeps the exceptions, and one that holds already sends nothing", async () => {
  library.answer("setUserPrivacySettingRules", ok);
  const settings = open(rulesOf(friend, rule("AllowContacts")));
  await expect.poll(() => settings.shown).toBeDefined();
  // This is what the loaded rules say already, so it must not lead to a request; the single entry
  // expected below proves it.
  settings.choose({ visibility: "contacts" });
  settings.choose({ visibility: "nobody" });
  expect(settings.shown?.visibility).toBe("nobody");
  // The friend's rule stays and comes first, since the first fitting rule holds. The former
  // "AllowContacts" is replaced, not kept as an exception.
  await expect.poll(sentRules).toEqual([[friend, rule("RestrictAll")]]);
});

test("of two quick choices the last one holds, also when the first is answered late", async () => {
  const answers: Deferred<TdObject>[] = [];
  library.answer("setUserPrivacySettingRules", () => {
    answers.push(new Deferred());
    return answers.at(-1)!.promise;
  });
  const settings = open(rulesOf(rule("AllowAll")));
  await expect.poll(() => settings.shown).toBeDefined();
  settings.choose({ visibility: "nobody" });
  // The second choice must come while the first request is still unanswered, so the test waits
  // until that one has reached the library.
  await expect.poll(() => answers.length).toBe(1);
  settings.choose({ visibility: "contacts" });
  answers[0]!.resolve(ok);
  // Both choices are sent, in the order made, so that the last one is also the last that Telegram
  // gets.
  await expect.poll(() => sentRules()).toEqual([[rule("RestrictAll")], [rule("AllowContacts")]]);
  expect(settings.shown?.visibility).toBe("contacts");
});

test("a refused choice goes back to what holds by then, and says why", async () => {
  // Replaced by an empty function, so that the toast is only recorded.
  const addToast = vi.spyOn(appOverlay, "addToast").mockImplementation(() => {});
  const answer = new Deferred<TdObject>();
  library.answer("setUserPrivacySettingRules", () => answer.promise);
  const settings = open(rulesOf(rule("AllowAll")));
  await expect.poll(() => settings.shown).toBeDefined();
  settings.choose({ visibility: "nobody" });
  // Another device is quicker.
  tell(rule("AllowContacts"));
  // The update doesn't push aside a choice that is still waiting for its answer.
  expect(settings.shown?.visibility).toBe("nobody");
  answer.resolve(refusal);
  // It goes back to "contacts" from the update, not to "everyone", which held when the choice was
  // made.
  await expect.poll(() => settings.shown?.visibility).toBe("contacts");
  expect(addToast).toHaveBeenCalledWith(expect.stringContaining("The answer is no"));
});

test("what couldn't be loaded has no value until it can, and an older answer doesn't undo an update", async () => {
  const settings = open(refusal);
  await expect.poll(() => settings.state).toBe("failed");
  // A failed load must not pass for a value such as "nobody".
  expect(settings.shown).toBeUndefined();
  const answer = new Deferred<TdObject>();
  library.answer("getUserPrivacySettingRules", () => answer.promise);
  // The load starts first, the update overtakes it, and the answer with "everyone" comes last. The
  // answer is the older knowledge, so "contacts" from the update has to stay.
  const reloaded = settings.load();
  tell(rule("AllowContacts"));
  answer.resolve(rulesOf(rule("AllowAll")));
  await reloaded;
  expect(settings.shown?.visibility).toBe("contacts");
});
