import { expect, test } from "vitest";
import type { message } from "../../protocol/generated/td.ts";
import { chance } from "../../simulator/core/random.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { quiet, SimulatedAccount } from "./SimulatedAccount.ts";

const chat = "Canal Street 14";
const steps = 40;

/** Each recording has a waveform of its own. */
const spokenIn = ({ content }: message) =>
  content["@type"] === "messageVoiceNote" ? atob(content.voice_note.waveform) : undefined;

const wordsIn = (text: string): string[] => text.match(/w\d+\./g) ?? [];

interface Result {
  readonly written: readonly string[];
  readonly found: readonly string[];
  /** What was refused and sent again: it stands behind what was written after it. */
  readonly repeated: ReadonlySet<string>;
}

/**
 * A user in a hurry, whose library is slow, refuses, and dies in the middle of things, now and then before it has
 * written down what it had answered.
 */
async function hurry(seed: number): Promise<Result> {
  let draws = 0;
  const random = () => chance(seed, ++draws);
  const pick = <T>(from: readonly T[]): T => from[Math.floor(random() * from.length)]!;
  const written: string[] = [];
  const takenBack = new Set<string>();
  const repeated = new Set<string>();
  /** Questions whose form is still open. */
  const unasked: string[] = [];
  let account = await start();
  let model: ChatViewModel | undefined;

  async function start(before?: SimulatedAccount): Promise<SimulatedAccount> {
    const storm = { updates: 1, kinds: ["updateNewMessage"] } as const;
    const next = await SimulatedAccount.start({ distance: pick([0, 0, 3]), storm }, before);
    const refused = pick([0, 0, 0.3]);
    next.answers.sendMessage = { refused, error: "REFUSED" };
    next.prepare = async ({ path, kind }) => {
      await new Promise((resolve) => setTimeout(resolve, pick([0, 2, 8])));
      return { path, kind };
    };
    return next;
  }

  const leave = () => {
    model?.onDisappear();
    model?.dispose();
    model = undefined;
  };

  const die = async () => {
    const { client, files, library } = account;
    // What was refused just before goes out behind what wasn't.
    if (account.answers.sendMessage!.refused) repeat(account.kept.join());
    client.queryTo = () => Promise.reject(new TdLostError("gone"));
    const write = files.write.bind(files);
    files.write = async (path, bytes) => {
      if (!path.endsWith("own-words.json")) await write(path, bytes);
    };
    library.dispose();
    if (random() < 0.5) leave();
    await new Promise((resolve) => setTimeout(resolve, pick([0, 2])));
    account.close();
    files.write = write;
    model = undefined;
    account = await start(account);
  };

  const word = () => {
    const next = `w${written.length}.`;
    written.push(next);
    return next;
  };

  const ask = async (question: string) => {
    await model!.sendPoll(question, ["Yes", "No"]).catch(() => unasked.push(question));
  };

  /** Sends a message tomorrow. */
  const schedule = () => {
    const text = model!.draftText || word();
    repeat(text);
    void model!.sendFormatted(text, [], new Date(Date.now() + 86_400_000));
  };

  const repeat = (text: string) => {
    for (const one of wordsIn(text)) repeated.add(one);
  };

  /** Sends what came back to the field, or else a new word. */
  const write = () => {
    const { draftText } = model!;
    repeat(draftText);
    void model!.sendFormatted(draftText || word(), []);
  };

  /** Sends a message again that failed. */
  const retry = async () => {
    const failed = model!.messages.filter(({ isFailed }) => isFailed);
    if (failed.length === 0) return;
    const { id } = pick(failed);
    for (const one of model!.sentAgainWith(id)) {
      const { text, poll, voice } = model!.message(one)!;
      // A recording is as long as there were words before it.
      repeat(voice ? written[voice.duration]! : `${text} ${poll?.question.text}`);
    }
    await model!.retryMessage(id).catch(() => {});
  };

  const media = async (count: number) => {
    const items = Array.from({ length: count }, (_, index) => ({
      path: `/${written.length}-${index}.jpg`,
      kind: "photo" as const,
    }));
    for (const { path } of items) await account.files.write(path, new Uint8Array([1]));
    return { items, caption: word(), sendAsFile: false, quality: "compressed" } as const;
  };

  for (let step = 0; step < steps; step++) {
    if (!model) {
      model = account.model(chat, { openAtLatest: true });
      model.onAppear();
      if (random() < 0.7) await quiet();
    }
    // Others write, too.
    if (random() < 0.3) void account.client.query({ "@type": "testGetDifference" }).catch(() => {});
    const draw = random();
    if (draw < 0.35) write();
    else if (draw < 0.4) schedule();
    else if (draw < 0.45) await retry();
    else if (draw < 0.6) void model.sendMediaBundle(await media(pick([1, 2, 3])));
    else if (draw < 0.64)
      model.sendRecording(new TextEncoder().encode(String(draw)), written.length, btoa(word()));
    else if (draw < 0.68) void ask(word());
    else if (draw < 0.75) leave();
    else if (draw < 0.85) await die();
    else if (draw < 0.9) {
      const last = model.messages.findLast(({ isSending }) => isSending);
      if (last?.text.startsWith("w")) {
        takenBack.add(last.text);
        void model.cancelSendingMessage(last.id).catch(() => {});
      }
    } else await new Promise((resolve) => setTimeout(resolve, pick([0, 1, 5, 20])));
    if (random() < 0.5) await new Promise((resolve) => setTimeout(resolve, 1));
  }
  await quiet();
  leave();
  await quiet();
  account.close();
  account = await start(account);
  delete account.answers.sendMessage;
  await quiet();
  model = await account.open(chat, { openAtLatest: true });
  // What failed stands where it was written.
  while (model.messages.length < steps * 4) {
    await model.loadOlder();
    // Until what is loading already has come, that does nothing.
    await quiet();
  }
  for (const question of unasked.splice(0)) {
    repeat(question);
    await ask(question);
  }
  while (model.draftText !== "" || model.messages.some(({ isFailed }) => isFailed)) {
    if (model.draftText !== "") write();
    await retry();
    await quiet();
  }
  leave();
  await quiet();
  const chat_id = account.chatId(chat);
  const { messages } = await account.client.query({
    "@type": "getChatHistory",
    chat_id,
    from_message_id: 0,
    offset: 0,
    limit: 100,
    only_local: false,
  });
  const scheduled = await account.client.query({ "@type": "getChatScheduledMessages", chat_id });
  const found = [...scheduled.messages, ...messages].flatMap((one) => {
    if (!one?.is_outgoing || (one.sending_state && !one.scheduling_state)) return [];
    return wordsIn(spokenIn(one) ?? JSON.stringify(one.content)).reverse();
  });
  expect(account.kept, `seed ${seed}`).toEqual([]);
  account.close();
  // What was taken back may have been sent before that.
  const isWanted = (one: string) => !takenBack.has(one);
  return { written: written.filter(isWanted), found: found.reverse().filter(isWanted), repeated };
}

test("a hasty user's messages arrive once and in their order, though the library dies again and again", async () => {
  const first = Number(process.env.SEED ?? 4);
  const seeds = Array.from({ length: Number(process.env.SEEDS ?? 4) }, (_, index) => first + index);
  for (const seed of seeds) {
    const { written, found, repeated } = await hurry(seed);
    expect(found.toSorted(), `seed ${seed}`).toEqual(written.toSorted());
    const isInOrder = (one: string) => !repeated.has(one);
    expect(found.filter(isInOrder), `seed ${seed}`).toEqual(written.filter(isInOrder));
  }
});
