import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const root = join(import.meta.dirname, "../src");

/** Shared views, which give what is typed to whoever shows them. */
const isShared = (path: string) => /^components\/|^auth\/login\/steps\/InputField/.test(path);
const hasField =
  /<(?:TextField|InputField|SettingsFieldRow|SettingsActionField|ComposerField|textarea|input(?![^>]*?type="range"))\b/;

/** What becomes of words in the fields of all others, when their user is led away in the middle. */
const keptElsewhere: Readonly<Record<string, string>> = {
  "auth/countries/CountryPickerView.tsx": "It searches.",
  "auth/login/steps/CodeStep.tsx": "The code comes anew.",
  "auth/login/steps/PhoneStep.tsx": "`LoginViewState` has it as long as somebody signs in.",
  "auth/login/steps/VerificationCodeInput.tsx": "The code comes anew.",
  "auth/login/steps/textSteps.tsx": "`LoginViewState` has it as long as somebody signs in.",
  "chat/composer/bar/ChatInputBar.tsx": "The chat's `Writing` has it.",
  "chat/composer/longPosts/RichTextContent.tsx": "It belongs to `RichTextComposerView`.",
  "chat/composer/longPosts/TableEditor.tsx": "It belongs to `RichTextComposerView`.",
  "chat/replies/ReplyField.tsx": "The thread's `ReplyDraft` has it.",
  "chat/screen/ChatRehearsal.tsx": "Nobody can write there.",
  "chat/textSelection/showTextSelection.tsx": "Nobody can write there.",
  "creation/NewChatHead.tsx": "The account's `NewChat` has it.",
  "moments/creation/NewPostView.tsx": "The account's `NewPost` has it.",
  "settings/protection/AppLockPinPad.tsx": "A PIN is kept nowhere.",
  "settings/protection/askPin.tsx": "A PIN is kept nowhere.",
};

test("whoever adds a field says what becomes of the words in it", () => {
  const views = readdirSync(root, { recursive: true, encoding: "utf8" }).filter(
    (path) => path.endsWith(".tsx") && !isShared(path),
  );
  const loose = views.filter((path) => {
    const text = readFileSync(join(root, path), "utf8");
    return hasField.test(text) && !/\buse(?:Unfinished|Leaving)\b[^;]*\(/.test(text);
  });
  expect(loose.sort()).toEqual(Object.keys(keptElsewhere).sort());
});

test("no field leaves its words in the browser's profile", () => {
  const ownField = /<(?:textarea|input(?![^>]*?type="range"))\b/;
  const loose = readdirSync(root, { recursive: true, encoding: "utf8" }).filter((path) => {
    const text = path.endsWith(".tsx") ? readFileSync(join(root, path), "utf8") : "";
    return ownField.test(text) && !text.includes("autoComplete");
  });
  expect(loose).toEqual([]);
});
