import { isSignInState, SlotInquiry } from "../../auth/SlotInquiry.ts";
import { returnUnsent } from "../../chat/model/sending/returnUnsent.ts";
import type { Account } from "../../models/Account.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import { ReadLaterItem } from "../../readLater/ReadLaterItem.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { OpenAccounts } from "./OpenAccounts.ts";

/** Whose they are is in their keys. */
const ofSlot = /^(zelk|tovrel)\.musicPlaylist\.v1\.|^summary\.daily\.v1$/;
/** Nobody can tell any more whose they were, and they are soon there again. */
const ofNobody = /^miniapp_allowed_bot_|^(zelk|tovrel)\.video\.resume\.|^summary\.cache/;
/** Only an account that is signed in can tell whether they are its own. The words name their user, and their conversation. */
const readLater = /^zelk\.readLater\./;
const words =
  /^(refusedMessages|strandedDraft|strandedText|unsentEdits|unsentReplies|unsentPost):(\d+):(.+)$/;

/**
 * Earlier versions kept what belongs to accounts among the program's own preferences, where the next person found it.
 * Each account gets what can only be its own; the rest is deleted as soon as all accounts were asked.
 */
export async function settleOldEntries(
  preferences: Preferences,
  client: TdClient,
  accounts: Pick<OpenAccounts, "of">,
): Promise<void> {
  const forget = (...kinds: readonly RegExp[]) => {
    for (const key of preferences.keys())
      if (kinds.some((kind) => kind.test(key))) remember(preferences, key, undefined);
  };
  await client.whenStarted;
  const open = client.openAccounts;
  for (const td of open) giveOfSlot(preferences, td);
  forget(ofSlot, ofNobody);
  if (!preferences.keys().some((key) => readLater.test(key) || words.test(key))) return;
  const inquiry = new SlotInquiry(client);
  const ask = async (td: TdAccount): Promise<boolean> => {
    const state = await inquiry.openedState(td.slot);
    if (state !== "authorizationStateReady") return isSignInState(state);
    await giveWords(preferences, accounts.of(td));
    await giveReadLater(preferences, accounts.of(td));
    return true;
  };
  const wereAsked = await Promise.all(open.map(ask));
  // Otherwise the next start asks again.
  if (wereAsked.every(Boolean)) forget(readLater, words);
}

function giveOfSlot(preferences: Preferences, td: TdAccount): void {
  const key = `musicPlaylist.v1.${td.slot}`;
  const playlist = preferences.getStringList(`zelk.${key}`) ?? preferences.getStringList(`tovrel.${key}`);
  if (playlist?.length) give(td, "musicPlaylist", JSON.stringify(playlist));

  const start = `${td.slot}:`;
  const daily = Object.entries(parse(preferences, "summary.daily.v1") ?? {})
    .filter(([chat]) => chat.startsWith(start))
    .map(([chat, config]) => [chat.slice(start.length), config]);
  if (daily.length > 0) give(td, "dailySummaries", JSON.stringify(Object.fromEntries(daily)));
}

async function giveWords(preferences: Preferences, account: Account): Promise<void> {
  const { td } = account;
  const found = preferences.keys().flatMap((key) => {
    const [, kind, userId, conversation] = words.exec(key) ?? [];
    return kind ? { key, userId: Number(userId), ownKey: `${kind}.${conversation}` } : [];
  });
  if (found.length === 0) return;
  const { id } = await td.query({ "@type": "getMe" });
  for (const { key, userId, ownKey } of found) {
    if (userId !== id) continue;
    give(td, ownKey, preferences.getString(key)!);
    remember(preferences, key, undefined);
  }
  await returnUnsent(account);
}

/** Another account may have another message with the same number, but none of the same second. */
async function giveReadLater(preferences: Preferences, { td, readLater: own }: Account): Promise<void> {
  const items = ReadLaterItem.listOf(parse(preferences, "zelk.readLater.items"));
  for (const item of items.reverse()) {
    const request = { chat_id: item.chatId, message_id: item.messageId };
    const message = await td.query({ "@type": "getMessageLocally", ...request }).catch((error) => {
      if (error instanceof TdError) return undefined;
      throw error;
    });
    if (message?.date === item.date) await own.add(item);
  }
}

/** What the account has by now is newer. */
function give(td: TdAccount, key: string, value: string): void {
  if (!td.preferences.containsKey(key)) remember(td.preferences, key, value);
}

function parse(preferences: Preferences, key: string): object | undefined {
  try {
    return JSON.parse(preferences.getString(key) ?? "null") ?? undefined;
  } catch {
    return undefined;
  }
}
