/*
 * Draws sample chats from the simulator, followed by made-up messages, in one pane for each pair
 * of theme and width. The query string is read once when the module loads and decides the panes,
 * chats and scale. The gallery starts a single load of the chats and hands its promise to every
 * pane; a pane shows a placeholder until that is kept, then splits each chat into rows of lone
 * messages and albums.
 */
import { Suspense, use, useState } from "react";
import { SharedModels } from "../../src/app/SharedModels.tsx";
import { AlbumBubble } from "../../src/chat/bubbles/AlbumBubble.tsx";
import type { BubbleInteractions } from "../../src/chat/bubbles/BubbleInteractions.ts";
import { BubbleWidthContext } from "../../src/chat/bubbles/BubbleWidth.ts";
import { MessageBubble } from "../../src/chat/bubbles/MessageBubble.tsx";
import { TelegramRichText } from "../../src/chat/richText/TelegramRichText.tsx";
import { OverlayHost } from "../../src/components/overlay/OverlayHost.tsx";
import { PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import { NavigatorView } from "../../src/navigation/NavigatorView.tsx";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { ThemeController } from "../../src/theme/ThemeController.ts";
import { ChatWallpaperLayer } from "../../src/theme/wallpaper/ChatWallpaperLayer.tsx";
import styles from "./BubbleGallery.module.css";
import { hostile, states } from "./madeMessages.ts";
import type { SampleChat, SampleChats } from "./SampleChats.ts";

const query = new URLSearchParams(location.search);
/**
 * Without a query there are two widths and two themes, hence four panes: light at 360 and 900,
 * then dark at 360 and 900.
 */
const widths = query.has("width") ? [Number(query.get("width"))] : [360, 900];
const themes = query.has("theme") ? [query.get("theme")!] : ["light", "dark"];
/**
 * A title that the simulator's main list lacks rejects the whole load, not just its own chat.
 */
const titles = query.get("chats")?.split("|") ?? [
  "Scrapbook",
  "陈美玲",
  "فريد المنصوري",
  "נועה ברק",
  "Canal Street 14",
];

/** Every kind of message: `?width=360&theme=dark&chats=Scrapbook|…`. */
export function BubbleGallery({ samples }: { samples: SampleChats }) {
  const [theme] = useState(() => {
    const controller = new ThemeController(new SnapshotPreferences());
    // A missing, zero or unreadable scale becomes 1: `Number(null)` is 0 and `Number("abc")` is
    // NaN, and both fall through.
    controller.interfaceScale = Number(query.get("scale")) || 1;
    return controller;
  });
  const [navigator] = useState(() => new Navigator());
  // Kept in state above the Suspense boundary because `use` needs the same promise at every
  // render; a new one each time would suspend again and again.
  const [chats] = useState(() => Promise.all(titles.map((title) => samples.chat(title, 90))));
  return (
    <SharedModels models={samples.models}>
      <PictureFilesContext value={samples.pictures}>
        <ScaledRoot theme={theme}>
          <OverlayHost>
            <NavigatorView navigator={navigator}>
              <div className={styles.panes}>
                {themes.map((brightness) =>
                  widths.map((width) => (
                    <section
                      key={`${brightness}${width}`}
                      data-theme={brightness}
                      style={{ width, flex: "none" }}
                    >
                      <ChatWallpaperLayer wallpaperId={theme.chatWallpaperId}>
                        <BubbleWidthContext value={width}>
                          <Suspense fallback="…">
                            <Chats chats={chats} />
                          </Suspense>
                        </BubbleWidthContext>
                      </ChatWallpaperLayer>
                    </section>
                  )),
                )}
              </div>
            </NavigatorView>
          </OverlayHost>
        </ScaledRoot>
      </PictureFilesContext>
    </SharedModels>
  );
}

function Chats({ chats }: { chats: Promise<SampleChat[]> }) {
  const all = use(chats);
  // Stays undefined when the first chat has no photo; `states` then leaves out the messages that
  // are copies of it.
  const photo = all[0]?.messages.find(ChatMessage.isPhoto);
  const made: SampleChat[] = [
    { title: "States", isGroup: true, isChannel: false, messages: states(photo) },
    { title: "Hostile", isGroup: true, isChannel: false, messages: hostile() },
  ];
  // The third to eighth message of the first chat are drawn once more as bare rich text, to see it
  // without a bubble around it.
  return (
    <>
      {[...all, ...made].map((chat) => (
        <Transcript key={chat.title} chat={chat} />
      ))}
      <h2 className={styles.title}>Outside bubbles</h2>
      {all[0]?.messages.slice(2, 8).map(({ id, text, textEntities }) => (
        <TelegramRichText
          key={id}
          className={styles.text}
          text={text}
          entities={textEntities}
          quoteColor="var(--color-selected-tint)"
        />
      ))}
    </>
  );
}

function Transcript({ chat }: { chat: SampleChat }) {
  // The spread brings the chat's whole `messages` along, so the album's own `messages` must come
  // after it to replace them.
  const common = { ...chat, chatTitle: chat.title, meName: "Me", isRead: true, interactions };
  return (
    <>
      <h2 className={styles.title}>{chat.title}</h2>
      {rows(chat.messages).map((messages) =>
        messages.length > 1 ? (
          <AlbumBubble key={messages[0]!.id} {...common} messages={messages} />
        ) : (
          <MessageBubble key={messages[0]!.id} {...common} message={messages[0]!} />
        ),
      )}
    </>
  );
}

/**
 * Joins neighbours of the same album and keeps the order. Album ids 7, 7, 0, 0, 7 give rows of 2,
 * 1, 1 and 1: the last 7 stands apart because other messages came between. No row is empty, which
 * is what lets the transcript read `messages[0]!`.
 */
function rows(messages: readonly ChatMessage[]): ChatMessage[][] {
  const found: ChatMessage[][] = [];
  for (const message of messages) {
    const last = found.at(-1);
    // Zero means no album; without that check, lone messages in a row would be taken for one.
    const isMore = message.mediaAlbumId !== 0n && last?.[0]?.mediaAlbumId === message.mediaAlbumId;
    if (isMore) last!.push(message);
    else found.push([message]);
  }
  return found;
}

/** Tells the console what was asked for. */
const interactions = new Proxy({} as BubbleInteractions, {
  // Whatever name is read comes back as a function, so a bubble can call any interaction without a
  // list of them here. The `in` operator would still find nothing, as the target is empty.
  get:
    (_, name) =>
    (...args: unknown[]) =>
      console.info(String(name), ...args),
});
