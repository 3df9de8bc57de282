import type { Page } from "playwright-core";
import { expect } from "vitest";
import type { Program, StartOptions } from "../chats/programPage.tsx";
import { pageAddress } from "../support/pageAddress.ts";
import type { WeakNetwork } from "./WeakNetwork.ts";

declare const program: Program;
declare const throughNetwork: (candidate: string) => Promise<string | null>;

interface Arrived {
  /** Of the sound that has arrived. */
  readonly energy: number;
  readonly frames: number;
}

/** One of two programs that can call each other: both know the other as the same contact. */
export class Phone {
  private constructor(readonly page: Page) {}

  /** The program that is open, and another one beside it. */
  static async pair(first: Page, network: WeakNetwork, options: StartOptions = {}): Promise<[Phone, Phone]> {
    await first.context().exposeFunction("throughNetwork", (candidate: string) => network.through(candidate));
    const second = await first.context().newPage();
    await second.goto(pageAddress("test/chats/program.html"));
    await second.waitForFunction(() => "program" in window);
    await second.evaluate((given) => program.start(given), options);
    return [await Phone.on(first, true), await Phone.on(second, false)];
  }

  private static async on(page: Page, isFirst: boolean): Promise<Phone> {
    await page.getByRole("listbox").first().waitFor();
    await page.evaluate((isCaller) => {
      const connections: RTCPeerConnection[] = [];
      const Connection = RTCPeerConnection;
      const Watched = class extends Connection {
        constructor(configuration?: RTCConfiguration) {
          super(configuration);
          connections.push(this);
        }

        override async addIceCandidate(found?: RTCIceCandidateInit | null): Promise<void> {
          // One side finds the way; the other one answers where it is asked from.
          const candidate = isCaller && found?.candidate ? await throughNetwork(found.candidate) : null;
          if (candidate) await super.addIceCandidate({ ...found, candidate });
        }
      };
      const devices: MediaStreamTrack[] = [];
      const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
      navigator.mediaDevices.getUserMedia = async (wish) => {
        const stream = await open(wish);
        devices.push(...stream.getTracks());
        return stream;
      };
      Object.assign(window, { RTCPeerConnection: Watched, connections, devices });
    }, isFirst);
    return new Phone(page);
  }

  call(isVideo = false): Promise<void> {
    return this.page.evaluate(async (video) => {
      const { calls, openAccounts } = program.models!;
      const { contacts } = openAccounts.active;
      await contacts.load();
      void calls.startCall(contacts.ids[0]!, { isVideo: video });
    }, isVideo);
  }

  tap(name: string): Promise<void> {
    return this.page.getByRole("button", { name, exact: true }).click();
  }

  sees(text: string): Promise<void> {
    return this.page.getByRole("dialog").getByText(text).waitFor();
  }

  async isFree(): Promise<void> {
    await this.page.getByRole("dialog").waitFor({ state: "detached" });
  }

  async isTalking(): Promise<void> {
    await this.page.getByRole("timer").waitFor();
  }

  /** Sound arrives from now on. */
  async hears(): Promise<void> {
    const before = await this.arrived();
    await expect.poll(async () => (await this.arrived()).energy - before.energy).toBeGreaterThan(0.01);
  }

  /** The microphone of the tests beeps once a second. */
  async hearsNothing(): Promise<void> {
    const heardInTime = async () => {
      const before = await this.arrived();
      await this.page.waitForTimeout(1200);
      return (await this.arrived()).energy - before.energy;
    };
    await expect.poll(heardInTime).toBeLessThan(0.005);
  }

  async seesFrames(): Promise<void> {
    const before = await this.arrived();
    await expect.poll(async () => (await this.arrived()).frames - before.frames).toBeGreaterThan(5);
  }

  /** Whether it says that it is connecting before the browser itself has noticed anything, which takes five seconds or more. */
  noticesFirst(): Promise<boolean> {
    const notice = this.page.getByRole("dialog").getByText("Connecting…").first();
    return notice.evaluate(() => {
      const { connections } = window as unknown as { connections: RTCPeerConnection[] };
      return connections.at(-1)!.connectionState !== "disconnected";
    });
  }

  /** Microphones and cameras that are open. */
  openDevices(): Promise<number> {
    return this.page.evaluate(() => {
      const { devices } = window as unknown as { devices: MediaStreamTrack[] };
      return devices.filter(({ readyState }) => readyState === "live").length;
    });
  }

  /** Ends whatever the last test left. */
  async reset(): Promise<void> {
    if (!this.page.isClosed()) await this.page.evaluate(() => program.models!.calls.end());
  }

  private arrived(): Promise<Arrived> {
    return this.page.evaluate(async () => {
      const { connections } = window as unknown as { connections: RTCPeerConnection[] };
      const stats = [...((await connections.at(-1)?.getStats())?.values() ?? [])];
      const of = (kind: string) => stats.find((entry) => entry.type === "inbound-rtp" && entry.kind === kind);
      return { energy: of("audio")?.totalAudioEnergy ?? 0, frames: of("video")?.framesDecoded ?? 0 };
    });
  }
}
