import { createRoot } from "react-dom/client";
import { useSelector } from "../../src/base/useSelector.ts";
import { ComposerArea } from "../../src/chat/composer/area/ComposerArea.tsx";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { OverlayHost } from "../../src/components/overlay/OverlayHost.tsx";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { ScaledRoot } from "../../src/theme/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

/** `composer.html?chat=Name&scale=1.25&theme=dark`: the newest messages as plain text, and the composer. */
const query = new URLSearchParams(location.search);
const theme = new ThemeController(new SnapshotPreferences());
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

createRoot(document.getElementById("root")!).render(
  <ScaledRoot theme={theme}>
    <OverlayHost>
      <Page model={vm} />
    </OverlayHost>
  </ScaledRoot>,
);

const handles = { account, vm };
export type Handles = typeof handles;
Object.assign(globalThis, { handles });
