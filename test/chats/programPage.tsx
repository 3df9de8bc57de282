import type { BuildSettings } from "../../protocol/BuildSettings.ts";
import type { message } from "../../protocol/generated/td.ts";
import { fontsOfDemo } from "../../simulator/content/fontsOfDemo.ts";
import type { CallLine } from "../../simulator/core/CallLine.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { arrive } from "../../simulator/state/arrive.ts";
import type { World } from "../../simulator/state/World.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import { startApp } from "../../src/app/startApp.tsx";
import { agreesToStars } from "../../src/chat/agreesToStars.ts";
import type { AppModels } from "../../src/models/AppModels.ts";
import { appNavigator } from "../../src/navigation/Navigator.ts";
import type { PageName, Pages } from "../../src/navigation/Pages.ts";
import { type HttpRequest, type HttpResponse, installPlatform } from "../../src/platform/Platform.ts";
import type { PreferenceValue } from "../../src/platform/Preferences.ts";
import { pageWork } from "../../src/platform/pageWork.ts";
import { createTestPlatform, type TestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";
import { inHebrew } from "./inHebrew.ts";

export interface StartOptions {
  readonly simulator?: SimulatorOptions;
  readonly preferences?: Readonly<Record<string, PreferenceValue>>;
  readonly files?: Readonly<Record<string, string | Uint8Array>>;
  /** The demo's fonts can be downloaded; without it there is no network. */
  readonly hasFonts?: boolean;
  /** Of the build. */
  readonly settings?: Partial<BuildSettings>;
  /** Tests reach what Telegram has, in `program.world`. */
  readonly isOpenWorld?: boolean;
  /** Everybody but the program writes from right to left. */
  readonly isInHebrew?: boolean;
}

const emojiFontManifestUrl = "https://fonts.example/emoji.json";
/** Pages of one browser context call each other. */
function lineToOtherPages(): CallLine {
  const channel = new BroadcastChannel("calls");
  return {
    send: (news) => channel.postMessage(news),
    listen: (listener) => {
      channel.onmessage = ({ data }) => listener(data);
    },
    close: () => channel.close(),
  };
}

let client: TdClient;
let platform: TestPlatform;

/** The whole program in a page of its own, over a simulated account. */
const program = {
  results: [] as unknown[],
  /** Addresses in the web. */
  asked: [] as string[],
  /** Its answers and storms may be changed while it runs. */
  simulator: {} as SimulatorOptions,
  models: null as AppModels | null,
  /** Everything that it asked TDLib since the page began. */
  sent: [] as SimulatedBindings["sent"],

  worlds: new Map<number, World>(),
  get world(): World {
    return [...program.worlds.values()][0]!;
  },

  async start(options: StartOptions = {}): Promise<void> {
    const { simulator = {}, preferences, files, hasFonts, settings, isOpenWorld, isInHebrew } = options;
    platform = createTestPlatform({
      preferences: {
        "zelk.terms.accepted.v2": true,
        // It would come up in the middle of a test.
        "growthFeatures.promptSeen": true,
        ...preferences,
      },
      settings: { allowBuiltInCredentials: true, emojiFontManifestUrl, ...settings },
      files,
      http: hasFonts ? answerWithFonts : undefined,
    });
    installPlatform(platform);
    program.simulator = simulator;
    const library = new SimulatedBindings({
      files: storeOnFiles(platform.files),
      calls: lineToOtherPages(),
      ...(isOpenWorld && { worlds: program.worlds }),
      ...simulator,
    });
    program.sent = library.sent;
    if (isInHebrew) {
      const receive = library.receive.bind(library);
      library.receive = (listener) => receive((text) => listener(inHebrew(text)));
    }
    client = new TdClient(library, platform);
    program.models = await startApp(document.getElementById("root")!, client);
  },

  /** What the program keeps under this path. */
  fileOf: async (path: string) => [...(await platform.files.readBytes(path))],

  /** Ends the page as a reload does, or a crash of the library; gives what the next one starts with. */
  async leave({ isCrash = false } = {}): Promise<StartOptions> {
    // The browser asks before it leaves it, and the program waits for it before it loads itself anew.
    await pageWork.whenDone();
    window.dispatchEvent(new Event("pagehide"));
    // From now on it leaves nothing more behind.
    Object.assign(Storage.prototype, { setItem() {}, removeItem() {} });
    const { preferences: kept, files } = platform;
    const preferences = Object.fromEntries(kept.keys().map((key) => [key, kept.get(key)!]));
    // What is on its way to a library that lives still arrives.
    if (!isCrash) await new Promise((resolve) => setTimeout(resolve, program.simulator.distance ?? 0));
    return {
      simulator: program.simulator,
      preferences,
      // Downloads come again.
      files: Object.fromEntries(
        Object.entries(files.snapshot()).filter(
          ([path, { length }]) => /\.json$|^\/tmp\//.test(path) || length < 50_000,
        ),
      ),
    };
  },

  /** Opens a page over everything; its result joins `results`. */
  open<K extends PageName>(name: K, input: Pages[K]["input"]): void {
    void appNavigator.push(name, input).then((result) => program.results.push(result));
  },

  /** As when Telegram has told at last what something costs that the user wanted to do. */
  askForStars: () => agreesToStars(5),

  closePages: () => appNavigator.popToRoot(),

  /** As somebody does who isn't to see the accounts; the owner's PIN is "1234". */
  async openWithDecoyPin(): Promise<void> {
    const { appLock } = program.models!;
    await appLock.setPin("1234");
    await appLock.setDecoyPin("9999");
    appLock.lock();
    appLock.verifyPin("9999");
  },

  /** Somebody writes it in the chat of that title. */
  receive(title: string, fields: Partial<message> & Pick<message, "content">): void {
    const { chats } = program.world;
    const chat = [...chats.all].find(({ record }) => record.title === title)!;
    const sender_id =
      chat.record.type["@type"] === "chatTypePrivate"
        ? ({ "@type": "messageSenderUser", user_id: chat.id } as const)
        : ({ "@type": "messageSenderChat", chat_id: chat.id } as const);
    arrive(program.world, chat, { sender_id, ...fields });
  },

  /** The active account's subscribers hear of it as if TDLib had told. */
  tell: (update: TdObject) => client.tellLocally(update as TdUpdate),
};
async function answerWithFonts({ url }: HttpRequest): Promise<HttpResponse> {
  program.asked.push(url);
  const bytes = await fontsOfDemo(url, platform.settings);
  if (!bytes) throw new Error(`Nothing at ${url}`);
  return { status: 200, bytes };
}

export type Program = typeof program;

Object.assign(window, { program });
