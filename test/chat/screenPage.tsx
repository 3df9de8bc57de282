import { createRoot } from "react-dom/client";
import type { AnswerRule } from "../../simulator/AnswerRules.ts";
import { MemoryFileStore } from "../../simulator/core/FileStore.ts";
import { readAnswerRules } from "../../simulator/core/readAnswerRules.ts";
import type { StormKind } from "../../simulator/life/storm.ts";
import { deleteFrom } from "../../simulator/requests/messageActions.ts";
import type { World } from "../../simulator/state/World.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { createModels } from "../../src/app/createModels.ts";
import { SharedModels } from "../../src/app/SharedModels.tsx";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { OverlayHost } from "../../src/components/overlay/OverlayHost.tsx";
import { type PictureFiles, PictureFilesContext } from "../../src/components/pictures/PictureFiles.ts";
import { backDispatcher } from "../../src/navigation/BackDispatcher.ts";
import { connectBackRoads } from "../../src/navigation/connectBackRoads.ts";
import { Navigator } from "../../src/navigation/Navigator.ts";
import { NavigatorView } from "../../src/navigation/NavigatorView.tsx";
import { registerPages } from "../../src/navigation/pageViews.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { pageWork } from "../../src/platform/pageWork.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TDParse } from "../../src/records/TDParse.ts";
import { AppLockGate } from "../../src/settings/protection/AppLockGate.tsx";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { ScaledRoot } from "../../src/theme/root/ScaledRoot.tsx";
import { writeUnheard } from "../support/writeUnheard.ts";

// Opens conversations of the simulator without the rest of the program: `?chat=Ana&theme=dark&history=2000`.

const query = new URLSearchParams(location.search);
/** The simulator reads it anew for each storm. */
const weather: { updates: number; perSecond?: number; kinds: StormKind[]; chatIds: number[] } = {
  updates: 0,
  kinds: [],
  chatIds: [],
};
/** Looked up for each request. */
const answers: Record<string, AnswerRule> = { ...readAnswerRules(query.get("answers") ?? "") } as never;
const files = new MemoryFileStore();
const worlds = new Map<number, World>();
const library = new SimulatedBindings({
  worlds,
  files,
  history: Number(query.get("history")) || 2000,
  isLively: query.has("lively"),
  latency: Number(query.get("latency")) || 0,
  answers,
  photos: Number(query.get("photos")) || 0,
  storm: weather,
});
const preferences = {
  appearanceMode: query.get("theme") ?? "light",
  openChatsAtLatest: query.has("latest"),
};
const platform = createTestPlatform({ preferences, settings: { houseAds: query.has("ads") } });
installPlatform(platform);
const client = new TdClient(library, platform);
const models = createModels(platform, client);
const ready = new Promise<void>((resolve) => {
  client.subscribe().listen((update) => update["@type"] === "updateConnectionState" && resolve());
});
await client.start();
await ready;

const chats = new Map<string, TdObject>();
const { chat_ids } = await client.query({ "@type": "getChats", limit: 200 });
for (const chat_id of chat_ids as number[]) {
  const chat = await client.query({ "@type": "getChat", chat_id });
  chats.set(TdJson.str(chat, "title") ?? "", chat);
}

const addresses = new Map<number, string>();
const pictures: PictureFiles = {
  cachedAddress: (fileId) => addresses.get(fileId),
  async address(file_id) {
    const download = { priority: 16, offset: 0, limit: 0, synchronous: true };
    const file = await client.query({ "@type": "downloadFile", file_id, ...download });
    const bytes = await files.read(TdJson.str(TdJson.obj(file, "local"), "path") ?? "");
    if (!bytes) return undefined;
    const address = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>]));
    addresses.set(file_id, address);
    return address;
  },
  progress: () => new Broadcast(),
};

const navigator = new Navigator();
registerPages({
  chat: async () => (await import("../../src/chat/screen/ChatView.tsx")).ChatView,
  sharedMedia: async () => (await import("../../src/media/shared/SharedMediaView.tsx")).SharedMediaView,
  locationPicker: async () =>
    (await import("../../src/chat/location/LocationPickerView.tsx")).LocationPickerView,
  search: async () => () => {
    throw new Error("This page always fails");
  },
});

const handles = {
  client,
  library,
  /** All that Telegram has. */
  world: [...worlds.values()][0]!,
  titles: [...chats.keys()],
  open(title: string, messageId?: number, topicId?: number): void {
    const chatId = Number(chats.get(title)?.id);
    if (!chatId) throw new Error(`No chat "${title}" among ${handles.titles.join(", ")}`);
    void navigator.push("chat", { chatId, title, messageId, topicId });
  },
  /** As from the search. */
  async openNewest(title: string): Promise<void> {
    const chat = await client.query({ "@type": "getChat", chat_id: Number(chats.get(title)?.id) });
    handles.open(title, chat.last_message!.id);
  },
  /** History around a message, and that of a thread, doesn't come before it is released, as on a machine that has other things to do. */
  holdHistory(): void {
    const { queryTo } = client;
    const released = new Promise<void>((resolve) => {
      handles.releaseHistory = resolve;
    });
    client.queryTo = async (request, clientId) => {
      const { "@type": type, offset } = request as TdObject;
      const isAround = type === "getChatHistory" && Number(offset) < 0;
      if (isAround || type === "getMessageThreadHistory") await released;
      return queryTo.call(client, request, clientId) as never;
    };
  },
  releaseHistory: () => {},
  /** Telegram gives nothing that isn't on this device. */
  refuseHistory(isRefused: boolean): void {
    if (isRefused) answers.getChatHistory = { refused: 1, error: "400 INTERNAL" };
    else delete answers.getChatHistory;
  },
  /** Messages are on their way for so many milliseconds. */
  sendSlowly(takes: number): void {
    answers.sendMessage = { takes };
  },
  /** Deletes the newest message, or the one so many before it. */
  async deleteLast(title: string, before = 0): Promise<void> {
    const chat_id = Number(chats.get(title)?.id);
    const page = await client.query({ "@type": "getChatHistory", chat_id, limit: before + 1 });
    const message_ids = [TdJson.objects(page, "messages")!.at(-1)!.id as number];
    await client.query({ "@type": "deleteMessages", chat_id, message_ids, revoke: true });
  },
  /** Only the newest message is left in a chat. */
  thinOut(title: string): void {
    const chat = [...handles.world.chats.all].find(({ record }) => record.title === title)!;
    const [, ...others] = chat.messages.backwards(2 ** 53 - 1);
    const ids = others.map(({ id }) => id);
    deleteFrom(handles.world.account, chat, ids);
  },
  /** The group becomes another one, as a small group does that grows. */
  async upgrade(title: string): Promise<void> {
    const chat_id = Number(chats.get(title)?.id);
    await client.query({ "@type": "upgradeBasicGroupChatToSupergroupChat", chat_id });
  },
  /** The tab by its place; without a chat's title all chats. */
  openMedia(initialTab: number, title = ""): void {
    const chatId = Number(chats.get(title)?.id ?? 0);
    void navigator.push("sharedMedia", { chatId, title, initialTab, titleKey: "profileDetailMediaFiles" });
  },
  /** Gives the chosen point. */
  pickLocation: () => navigator.push("locationPicker", { center: { latitude: 50, longitude: 179.999 } }),
  /** As before the page is loaded anew by itself. */
  finishWork: () => pageWork.whenDone(),
  fileOf: (path: string) => platform.files.readBytes(path),
  openBroken: () => void navigator.push("search", {}),
  close: () => navigator.pop(),
  async unreadCount(title: string): Promise<unknown> {
    const chat = await client.query({ "@type": "getChat", chat_id: Number(chats.get(title)?.id) });
    return chat.unread_count;
  },
  /** What Telegram takes for the last message that was read, and for the first one that wasn't. */
  async readTo(title: string): Promise<{ read: string; unread: string }> {
    const chat_id = Number(chats.get(title)?.id);
    const { last_read_inbox_message_id: from_message_id } = await client.query({
      "@type": "getChat",
      chat_id,
    });
    const page = { chat_id, from_message_id, offset: -20, limit: 21 };
    const { messages } = await client.query({ "@type": "getChatHistory", ...page });
    const texts = messages.flatMap((message) => (message ? TDParse.message(message)! : []));
    return {
      read: texts.at(-1)!.text,
      unread: texts.findLast(({ id, isOutgoing }) => id > from_message_id && !isOutgoing)?.text ?? "",
    };
  },
  /** Others write in a group, all at once. */
  write(title: string, texts: readonly string[]): void {
    writeUnheard(handles.world, Number(chats.get(title)?.id), texts);
    void handles.world.account.catchUp(handles.world.missed.splice(0));
  },
  /** Others write so many messages without the program having a line: it hears of them once it is back. */
  writeUnheard(title: string, count: number): void {
    const texts = Array.from({ length: count }, (_, index) => `Missed ${index + 1}.`);
    writeUnheard(handles.world, Number(chats.get(title)?.id), texts);
  },
  /** Resolves once the conversation has come to rest. */
  async stood(): Promise<void> {
    const look = () => {
      const { scrollTop, scrollHeight, textContent } = handles.scroller()!;
      return `${scrollTop} ${scrollHeight} ${textContent}`;
    };
    let last = "";
    for (let still = 0; still < 10; ) {
      await new Promise(requestAnimationFrame);
      const now = look();
      still = now === last ? still + 1 : 0;
      last = now;
    }
  },
  scroller: () => document.querySelector<HTMLElement>("section[aria-label]"),
  /** From now on the program is locked whenever its user leaves the window. */
  async protect(): Promise<void> {
    await models.appLock.setPin("1234");
    await models.appLock.setDecoyPin("9999");
  },
  unlock: () => models.appLock.verifyPin("1234"),
  /** With the decoy PIN: nothing of what was open is there then, nor later. */
  unlockAsStranger(): void {
    navigator.restart();
    models.appLock.verifyPin("9999");
  },
  /** Opens the program with the decoy PIN. */
  async lock(pin: string, decoyPin: string): Promise<void> {
    const lock = models.appLock;
    await lock.setPin(pin);
    await lock.setDecoyPin(decoyPin);
    lock.lock();
    lock.verifyPin(decoyPin);
  },
  letPhotosComeInFull: () => models.autoDownload.setWifiHighResImages(true),
  /** Which sizes of each photo are here, the newest photo first. */
  async photoSizes(title: string): Promise<string[]> {
    const chat_id = Number(chats.get(title)?.id);
    const filter = { "@type": "searchMessagesFilterPhoto" } as const;
    const { messages } = await client.query({ "@type": "searchChatMessages", chat_id, filter, limit: 10 });
    return messages.map(({ content }) =>
      content["@type"] === "messagePhoto"
        ? content.photo.sizes
            .filter(({ photo }) => photo.local.is_downloading_completed)
            .map(({ type }) => type)
            .join("")
        : "",
    );
  },
  setCleanMode: (isOn: boolean) => models.cleanMode.setEnabled(isOn),
  /** Resolves once that many updates were sent. */
  async storm(title: string, kinds: StormKind[], updates = 1, perSecond?: number): Promise<void> {
    Object.assign(weather, { updates, perSecond, kinds, chatIds: [Number(chats.get(title)?.id)] });
    await client.query({ "@type": "testGetDifference" });
  },
};
export type Handles = typeof handles;
Object.assign(window, { handles });

backDispatcher.add(() => navigator.back());
connectBackRoads(backDispatcher);
const { theme } = models;
theme.interfaceScale = Number(query.get("scale")) || 1;
createRoot(document.getElementById("root")!).render(
  <SharedModels models={models}>
    <PictureFilesContext value={pictures}>
      <ScaledRoot theme={theme}>
        <AppLockGate>
          <OverlayHost>
            <NavigatorView navigator={navigator}>
              <div style={{ padding: 20 }}>The list of chats</div>
            </NavigatorView>
          </OverlayHost>
        </AppLockGate>
      </ScaledRoot>
    </PictureFilesContext>
  </SharedModels>,
);
if (query.has("chat")) handles.open(query.get("chat")!);
