import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { type PostedKind, postedKinds } from "../model/header/PostingRights.ts";

/** Says whether the chat takes one of these kinds from the user. */
export function useAllowed(vm: ChatViewModel): (...kinds: readonly PostedKind[]) => boolean {
  const allowed = useSelector(vm, (model) => postedKinds.filter((kind) => model.allows(kind)), shallowEqual);
  return (...kinds) => kinds.some((kind) => allowed.includes(kind));
}
