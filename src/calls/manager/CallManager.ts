import { decodeBase64 } from "../../../protocol/base64.ts";
import type { call, callStateReady } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { passedTime } from "../../base/passedTime.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import { mediaKeys } from "../../media/sound/mediaKeys.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import type { CallMediaEngine, CallMediaEvents } from "../engine/CallMediaEngine.ts";
import type { ActiveCall } from "./ActiveCall.ts";
import { callEndText, callRefusalText } from "./callEndText.ts";

/** How long the screen still says why a call is over. */
const lastWordMs = 5000;

interface CallServices {
  readonly client: Pick<TdClient, "activeAccount" | "changes" | "subscribe">;
  /** Each call has one of its own, so nothing of a call is left for the next one. */
  readonly newEngine: (events: CallMediaEvents) => CallMediaEngine;
  readonly tones: { syncPhase(phase: ActiveCall["phase"]): void; stop(): void };
  /** Whoever has the program open must not learn who calls. */
  readonly isDecoy: () => boolean;
}

/** Places and takes calls of the active account, one at a time. */
export class CallManager extends ChangeNotifier {
  call: ActiveCall | null = null;
  /** What is amiss, or why the call is over: a text or its key. */
  errorText: string | null = null;
  private account: TdAccount;
  /** Calls that are over for this program, though TDLib may still tell of them. */
  private readonly over = new Set<number>();
  /** What TDLib told of an outgoing call before it gave its id. */
  private readonly early = new Map<number, call>();
  /** Whoever is being called calls at the same moment: one of the two calls has to go. */
  private crossing: call | null = null;
  private lastWord: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly services: CallServices) {
    super();
    this.account = services.client.activeAccount;
  }

  start(): void {
    const { client } = this.services;
    client.subscribe().listen((update) => handle(this.handlers, update));
    client.changes.listen(() => this.followAccount());
    // Telegram tells the other side nothing when the program just goes. What still rings goes on elsewhere.
    globalThis.addEventListener?.("pagehide", () => {
      if (this.call?.phase !== "ringingIncoming") this.end();
    });
  }

  /** Two quick taps mean one call. */
  async startCall(userId: number, { isVideo }: { readonly isVideo: boolean }): Promise<void> {
    if (this.isBusy) return;
    const call = this.open({ userId, isVideo, isOutgoing: true, id: 0, phase: "requesting" });
    const { account, engine } = call;
    await engine.openDevices(isVideo);
    if (!this.isGoingOn(call)) return;
    if (this.crossing) return this.takeCrossing(call, this.crossing);
    try {
      const protocol = protocolOf(engine);
      const { id } = await account.query({
        "@type": "createCall",
        user_id: userId,
        protocol,
        is_video: isVideo,
      });
      // The user hung up meanwhile, and the other side must not be rung.
      if (!this.isGoingOn(call)) return this.discard({ ...call, id });
      call.id = id;
      const known = this.early.get(id);
      if (known) this.hear(call, known);
    } catch (error) {
      if (this.isGoingOn(call)) this.refuse(error);
    }
  }

  async accept(): Promise<void> {
    const { call } = this;
    if (call?.phase !== "ringingIncoming") return;
    this.errorText = null;
    this.setPhase(call, "exchangingKeys");
    await call.engine.openDevices(call.videoEnabled);
    if (!this.isGoingOn(call)) return;
    try {
      await call.account.query({
        "@type": "acceptCall",
        call_id: call.id,
        protocol: protocolOf(call.engine),
      });
    } catch (error) {
      if (this.isGoingOn(call)) this.refuse(error);
    }
  }

  /** Hangs up, declines or cancels. */
  end(): void {
    const { call } = this;
    if (!call) return;
    if (this.isGoingOn(call)) this.discard(call);
    this.clear();
  }

  toggleMute(): void {
    this.change((call) => {
      call.muted = !call.muted;
      call.engine.setMuted(call.muted);
    });
  }

  toggleSpeaker(): void {
    this.change((call) => {
      call.speakerOn = !call.speakerOn;
      call.engine.setSpeaker(call.speakerOn);
    });
  }

  enableVideo(isFront: boolean): void {
    this.change((call) => {
      call.videoEnabled = true;
      call.engine.setVideoEnabled(true, isFront);
    });
  }

  disableVideo(): void {
    this.change((call) => {
      call.videoEnabled = false;
      call.engine.setVideoEnabled(false);
    });
  }

  switchCamera(): void {
    this.call?.engine.switchCamera();
  }

  private get isBusy(): boolean {
    return this.call !== null && this.isGoingOn(this.call);
  }

  private isGoingOn(call: ActiveCall): boolean {
    return this.call === call && call.phase !== "ending";
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateCall: ({ call }) => this.follow(call),
    updateNewCallSignalingData: ({ call_id, data }) => {
      if (this.isBusy && this.call?.id === call_id) this.call.engine.receiveSignaling(decodeBase64(data));
    },
  };

  private follow(told: call): void {
    const { call } = this;
    if (this.over.has(told.id)) return;
    if (call && call.id === told.id) this.hear(call, told);
    else if (told.is_outgoing) this.early.set(told.id, told);
    else if (told.state["@type"] === "callStatePending") this.ring(told);
    else if (this.crossing?.id === told.id) this.crossing = null;
  }

  private hear(call: ActiveCall, { unique_id, state }: call): void {
    if (unique_id !== "0") call.uniqueId = BigInt(unique_id);
    this.advance(call, state);
    this.settleCrossing();
  }

  /** A second caller hears that the user is busy. */
  private ring(told: call): void {
    if (this.services.isDecoy()) return;
    const { id, user_id: userId, is_video: isVideo } = told;
    if (this.isBusy && this.call?.userId === userId && isWaiting(this.call)) {
      this.crossing = told;
      this.settleCrossing();
      return;
    }
    const call = { id, userId, isVideo, isOutgoing: false, phase: "ringingIncoming" } as const;
    if (this.isBusy) this.discard({ ...call, account: this.account });
    else this.open(call);
  }

  /** Both programs must keep the same call: that is the one with the smaller number. */
  private settleCrossing(): void {
    const { call, crossing } = this;
    if (!crossing || call?.uniqueId === undefined) return;
    if (call.uniqueId > BigInt(crossing.unique_id)) this.takeCrossing(call, crossing);
    else this.refuseCrossing();
  }

  /** Both wanted to talk, so nobody has to answer. A camera opens only if the user wanted that, too. */
  private takeCrossing(own: ActiveCall, { id, user_id: userId, is_video: isVideo }: call): void {
    this.crossing = null;
    this.discard(own);
    const call = this.open({ id, userId, isVideo, isOutgoing: false, phase: "ringingIncoming" });
    call.videoEnabled = isVideo && own.videoEnabled;
    if (own.muted) this.toggleMute();
    if (own.speakerOn) this.toggleSpeaker();
    void this.accept();
  }

  private refuseCrossing(): void {
    const { call, crossing } = this;
    this.crossing = null;
    if (call && crossing) this.discard({ ...call, id: crossing.id });
  }

  private open(given: Pick<ActiveCall, "id" | "userId" | "isVideo" | "isOutgoing" | "phase">): ActiveCall {
    if (this.call) this.clear();
    const engine = this.services.newEngine({
      signaling: (bytes) => this.sendSignaling(call, bytes),
      error: (text) => {
        this.errorText = text;
        this.notifyListeners();
      },
      failure: (text) => this.fail(text),
      cameraMissing: () => {
        call.videoEnabled = false;
        this.notifyListeners();
      },
    });
    const call: ActiveCall = {
      ...given,
      account: this.account,
      engine,
      emojis: [],
      muted: false,
      speakerOn: false,
      videoEnabled: given.isVideo,
    };
    this.call = call;
    mediaKeys.keepQuiet(this, true);
    this.setPhase(call, call.phase);
    return call;
  }

  private advance(call: ActiveCall, state: call["state"]): void {
    if (!this.isGoingOn(call)) return;
    switch (state["@type"]) {
      case "callStatePending":
        if (call.phase === "requesting" && state.is_received) this.setPhase(call, "ringingOutgoing");
        break;
      case "callStateExchangingKeys":
        this.setPhase(call, "exchangingKeys");
        break;
      case "callStateReady":
        if (call.phase !== "active") this.begin(call, state);
        break;
      case "callStateDiscarded":
        this.conclude(callEndText(call, state));
        break;
      case "callStateError":
        this.conclude(callRefusalText(state.error));
    }
  }

  private begin(call: ActiveCall, state: callStateReady): void {
    call.startedAt = passedTime();
    call.emojis = state.emojis;
    this.setPhase(call, "active");
    call.engine.start({
      servers: state.servers,
      encryptionKey: decodeBase64(state.encryption_key),
      libraryVersions: state.protocol.library_versions,
      isOutgoing: call.isOutgoing,
      p2pAllowed: state.allow_p2p,
    });
  }

  private setPhase(call: ActiveCall, phase: ActiveCall["phase"]): void {
    call.phase = phase;
    this.services.tones.syncPhase(phase);
    this.notifyListeners();
  }

  private refuse(error: unknown): void {
    this.fail(error instanceof TdError ? callRefusalText(error) : refusalText(error));
  }

  /** The call can't go on, and the other side must not be left waiting. */
  private fail(text: string): void {
    if (!this.call || !this.isBusy) return;
    this.discard(this.call);
    this.conclude(text);
  }

  /** Lets go of everything at once; only the reason stays to be read. */
  private conclude(text: string | undefined): void {
    const { call } = this;
    if (!call || text === undefined) {
      this.clear();
      return;
    }
    this.release(call);
    this.errorText = text;
    this.setPhase(call, "ending");
    this.lastWord = setTimeout(() => this.clear(), lastWordMs);
  }

  private clear(): void {
    if (this.call) this.release(this.call);
    this.call = null;
    this.errorText = null;
    this.notifyListeners();
  }

  private release(call: ActiveCall): void {
    clearTimeout(this.lastWord);
    this.refuseCrossing();
    this.over.add(call.id);
    this.services.tones.stop();
    call.engine.stop();
    mediaKeys.keepQuiet(this, false);
  }

  private discard({
    account,
    id,
    startedAt,
    isVideo,
  }: Pick<ActiveCall, "account" | "id" | "startedAt" | "isVideo">): void {
    if (id === 0) return;
    this.over.add(id);
    const duration = startedAt === undefined ? 0 : Math.floor((passedTime() - startedAt) / 1000);
    void account.ask({ "@type": "discardCall", call_id: id, duration, is_video: isVideo });
  }

  private sendSignaling({ account, id }: ActiveCall, bytes: Uint8Array): void {
    const data = btoa(String.fromCharCode(...bytes));
    if (id) void account.ask({ "@type": "sendCallSignalingData", call_id: id, data });
  }

  /** Another account has calls of its own, and no microphone stays open for one that can't be seen. */
  private followAccount(): void {
    const { activeAccount } = this.services.client;
    if (activeAccount === this.account) return;
    this.end();
    this.account = activeAccount;
    this.over.clear();
    this.early.clear();
  }

  private change(act: (call: ActiveCall) => void): void {
    if (!this.call || !this.isBusy) return;
    act(this.call);
    this.notifyListeners();
  }
}

/** The other side hasn't answered yet. */
const isWaiting = ({ phase }: ActiveCall) => phase === "requesting" || phase === "ringingOutgoing";

const protocolOf = ({ protocol: { versions, min, max } }: CallMediaEngine) =>
  ({
    "@type": "callProtocol",
    udp_p2p: true,
    udp_reflector: true,
    min_layer: min,
    max_layer: max,
    library_versions: [...versions],
  }) as const;
