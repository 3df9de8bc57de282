/*
 * Draws the composer on a page of its own, below the newest messages of one chat of a simulated
 * account, so that a browser test can drive it. The address chooses the scale, the theme and the
 * chat; the account and the chat's view model are awaited before React gets them. That one view
 * model is shared: the drawn composer, the timing function and the sheet for long posts work on
 * the same chat. Tests reach it through the global `handles`, which is set last.
 */
import { createRoot } from "react-dom/client";
import { useSelector } from "../../src/base/useSelector.ts";
import { ComposerArea } from "../../src/chat/composer/area/ComposerArea.tsx";
import { ChatInputBarState } from "../../src/chat/composer/bar/ChatInputBarState.ts";
import { ComposerEditor } from "../../src/chat/composer/field/ComposerEditor.ts";
import { InlineEmoji } from "../../src/chat/composer/field/InlineEmoji.ts";
import { showRichTextComposer } from "../../src/chat/composer/longPosts/showRichTextComposer.tsx";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { OverlayHost } from "../../src/components/overlay/OverlayHost.tsx";
import { PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import type { AppModels } from "../../src/models/AppModels.ts";
import { AccountContext } from "../../src/models/useAccount.ts";
import { ModelsContext } from "../../src/models/useModels.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import { NavigatorContext } from "../../src/navigation/usePage.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

/** `composer.html?chat=Name&scale=1.25&theme=dark`: the newest messages as plain text, and the composer. */
const query = new URLSearchParams(location.search);
const theme = new ThemeController(new SnapshotPreferences());
// A missing, zero or unreadable scale gives 1, since Number(null) is 0 and Number("big") is NaN,
// both falsy; `scale=1.25` gives 1.25.
theme.interfaceScale = Number(query.get("scale")) || 1;
theme.mode = query.get("theme") === "dark" ? "dark" : "light";

const account = await SimulatedAccount.start({ history: 100 });
const vm = await account.open(query.get("chat") ?? "Oscar Nyström");

function Page({ model }: { model: ChatViewModel }) {
  const messages = useSelector(model, (chat) => chat.messages);
  return (
    <div style={{ display: "flex", flexDirection: "column", justifyContent: "flex-end", height: "100%" }}>
      {messages.slice(-5).map((message) => (
        <p key={model.rowKey(message.id)} data-message dir="auto" style={{ whiteSpace: "pre-wrap" }}>
          {message.text}
        </p>
      ))}
      <ComposerArea vm={model} />
    </div>
  );
}

// The models are an empty object, so what is drawn here has to do without them; the account and
// its files come from the simulation.
createRoot(document.getElementById("root")!).render(
  <ModelsContext value={{} as AppModels}>
    <AccountContext value={account.account}>
      <PictureFilesContext value={account.account.files}>
        <ScaledRoot theme={theme}>
          <OverlayHost>
            <NavigatorContext value={new Navigator()}>
              <Page model={vm} />
            </NavigatorContext>
          </OverlayHost>
        </ScaledRoot>
      </PictureFilesContext>
    </AccountContext>
  </ModelsContext>,
);

/** How many milliseconds each of some keys takes in the longest text that Telegram allows. */
function typeInLongText(keys: number): number[] {
  // The lengths add up to 4096 UTF-16 units once everything is typed: 3896 - keys here, 200 for
  // the 100 emoji below at two units each, and one for each key.
  const text = "The quick brown fox, and then the lazy dog. ".repeat(100).slice(0, 3896 - keys);
  const types = ["textEntityTypeBold", "textEntityTypeItalic", "textEntityTypeSpoiler"] as const;
  // Each range covers 12 units and leaves 6 plain, so no two touch. The last one ends at 199 * 18
  // + 12 = 3594, which the text reaches only while `keys` is at most 302.
  const entities = Array.from({ length: 200 }, (_, index) => {
    const type = { "@type": types[index % 3]! } as const;
    return { "@type": "textEntity" as const, offset: index * 18, length: 12, type };
  });
  const state = new ChatInputBarState(vm);
  state.connect();
  const { controller } = state;
  // React must have drawn at least one message by now, because this editor is given the element
  // that holds them.
  const holder = document.querySelector("[data-message]")!.parentElement!;
  const emoji = new InlineEmoji();
  const ignore = () => {};
  const editor = new ComposerEditor(holder, { controller, emoji, submit: () => ignore, onFocus: ignore });
  controller.load({ text, entities });
  for (let id = 1; id <= 100; id++) {
    // Offsets count the emoji inserted so far: the second goes to 70 in a text where the first
    // fills 35 and 36, so none lands inside another.
    controller.value = { text: controller.text, start: id * 35, end: id * 35 };
    controller.insertCustomEmoji(BigInt(id), "🙂");
  }
  const times: number[] = [];
  for (let key = 0; key < keys; key++) {
    // Each key goes right behind the one before, in the middle of the text, and the caret follows
    // it. The clock covers just the synchronous dispatch.
    const at = 2000 + key;
    const began = performance.now();
    editor.view.dispatch({
      changes: { from: at, insert: "x" },
      selection: { anchor: at + 1 },
      userEvent: "input",
    });
    times.push(performance.now() - began);
  }
  editor.dispose();
  return times;
}

/** The sheet for long posts, as the input bar opens it. */
function writeLongPost(): void {
  // The sheet gets a bar state of its own on the shared chat. Its promise isn't returned, so a
  // caller in `page.evaluate` goes on while the sheet is open; the state is disconnected when the
  // promise settles, even by failing.
  const state = new ChatInputBarState(vm);
  const disconnect = state.connect();
  void showRichTextComposer(state).finally(disconnect);
}

const handles = { account, vm, typeInLongText, writeLongPost };
export type Handles = typeof handles;
Object.assign(globalThis, { handles });
