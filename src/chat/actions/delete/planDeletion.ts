import type { ChatViewModel } from "../../model/ChatViewModel.ts";

/** From whom messages can be taken; "choice" when the user may spare the others. */
type Audience = "choice" | "everyone" | "self";

export interface Deletion {
  /** Those that the user may delete. */
  readonly messageIds: readonly number[];
  /** Undefined where nobody else is. */
  readonly audience: Audience | undefined;
}

type Conversation = Pick<ChatViewModel, "isSavedMessages" | "message" | "rightsOn">;

/** What deleting the messages would take, and from whom. */
export async function planDeletion(vm: Conversation, messageIds: readonly number[]): Promise<Deletion> {
  const all = await vm.rightsOn(messageIds);
  const isOwn = (id: number) => {
    const message = vm.message(id);
    return message?.isSending || message?.isFailed;
  };
  // What was never sent is only here, and can always be taken back.
  const sent = all.filter((_, index) => !isOwn(messageIds[index]!));
  const deletable = sent.filter(
    (rights) => rights?.can_be_deleted_for_all_users || rights?.can_be_deleted_only_for_self,
  );
  const isForAll = deletable.length > 0 && deletable.every((rights) => rights?.can_be_deleted_for_all_users);
  const isForSelf = deletable.every((rights) => rights?.can_be_deleted_only_for_self);
  const isAlone = vm.isSavedMessages || deletable.length === 0;
  return {
    messageIds: messageIds.filter((id, index) => isOwn(id) || deletable.includes(all[index])),
    audience: isForAll ? (isForSelf ? "choice" : "everyone") : isAlone ? undefined : "self",
  };
}
