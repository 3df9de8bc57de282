import { showFailure } from "../../../components/overlay/showFailure.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { platform } from "../../../platform/Platform.ts";
import { pageWork } from "../../../platform/pageWork.ts";
import { maySend } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { VoiceContent } from "../../model/writing/FormContents.ts";
import type { VoiceNote } from "./OggRecording.ts";

/** Voice notes that were spoken for a chat and not sent. They wait there until the user sends them or throws them away. */
export class KeptVoices {
  constructor(private readonly vm: ChatViewModel) {}

  /** Undefined when there is no room for it. */
  async add({ bytes, duration, waveform }: VoiceNote): Promise<VoiceContent | undefined> {
    const taking = platform().files.takeIn(new Blob([bytes]), `voice_${Date.now()}.ogg`);
    pageWork.add(taking);
    try {
      const voice = { path: await taking, duration, waveform };
      this.put([...this.all, voice]);
      return voice;
    } catch (error) {
      showFailure(error, "chatMessageNotSent");
      return undefined;
    }
  }

  /** False when it still waits. */
  async send(voice: VoiceContent): Promise<boolean> {
    if (!(await maySend(this.vm, { kinds: ["voiceNote"] }))) return false;
    if (this.take(voice)) this.vm.sendVoice(voice.path, voice.duration, voice.waveform);
    return true;
  }

  discard(voice: VoiceContent): void {
    if (this.take(voice)) void deleteTemporary(voice.path);
  }

  private get all(): readonly VoiceContent[] {
    return this.vm.unfinished("voices").content ?? [];
  }

  /** False for the second of two taps. */
  private take({ path }: VoiceContent): boolean {
    const others = this.all.filter((other) => other.path !== path);
    const isThere = others.length < this.all.length;
    this.put(others);
    return isThere;
  }

  private put(voices: readonly VoiceContent[]): void {
    this.vm.unfinished("voices").keep(voices.length > 0 ? voices : undefined);
  }
}
