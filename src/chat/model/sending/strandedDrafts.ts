import type { draftMessage } from "../../../../protocol/generated/td.ts";
import { reportError } from "../../../base/reportError.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { TdLostError } from "../../../tdlib/TdLostError.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";

/** The request that couldn't be sent. */
interface StrandedDraft {
  readonly chat_id: number;
  readonly draft_message: draftMessage;
}

const keyStart = "strandedDraft:";
const accountKey = (userId: number) => `${keyStart}${userId}:`;

/**
 * Keeps a draft that Telegram's library, which is gone, can't keep any more. The host may be gone with it,
 * so it waits in the browser's own storage.
 */
export function strandDraft(userId: number, chatId: number, draft: ComposedText): void {
  try {
    const key = `${accountKey(userId)}${chatId}`;
    if (draft.text === "") globalThis.localStorage?.removeItem(key);
    else globalThis.localStorage?.setItem(key, TdJson.encode(draftRequest(chatId, draft)));
  } catch (error) {
    reportError(error);
  }
}

/** Gives the account, as soon as it is signed in, the drafts that an earlier run couldn't save. */
export function returnStrandedDrafts(td: TdAccount): void {
  td.updates.listen((update) => {
    if (update["@type"] !== "updateAuthorizationState") return;
    const isReady = update.authorization_state["@type"] === "authorizationStateReady";
    if (!isReady || strandedKeys(keyStart).length === 0) return;
    returnTo(td).catch((error) => {
      if (!(error instanceof TdLostError)) reportError(error);
    });
  });
}

async function returnTo(td: TdAccount): Promise<void> {
  const me = await td.query({ "@type": "getMe" });
  for (const key of strandedKeys(accountKey(me.id))) {
    const { chat_id: chatId, draft_message: stranded }: StrandedDraft = JSON.parse(
      localStorage.getItem(key)!,
    );
    const { draft_message: present } = await td.query({ "@type": "getChat", chat_id: chatId });
    // The older text is mostly the beginning of the other; a newer one was written elsewhere since.
    const isNewer = present && present.date > stranded.date;
    const draft = isNewer ? joined(draftOf(present), draftOf(stranded)) : draftOf(stranded);
    await td.query(draftRequest(chatId, draft));
    localStorage.removeItem(key);
  }
}

function strandedKeys(start: string): string[] {
  return Object.keys(globalThis.localStorage ?? {}).filter((key) => key.startsWith(start));
}
