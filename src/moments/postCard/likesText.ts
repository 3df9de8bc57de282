import { AppStrings } from "../../l10n/AppStrings.ts";
import { formatNumber } from "../../l10n/formats.ts";
import type { People } from "../../people/People.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

const mostNames = 3;

/** Who likes a post, as far as Telegram tells; else how many. */
export function likesText(
  { reactions }: ChatMessage,
  { isLiked, count }: { readonly isLiked: boolean; readonly count: number },
  people: Pick<People, "myId" | "party">,
): string {
  if (count === 0) return "";
  if (isLiked && count === 1) return AppStrings.t("momentsLiked");
  const ids = new Set(reactions.flatMap(({ senderIds }) => senderIds ?? []));
  ids.delete(people.myId);
  if (ids.size === 0) return AppStrings.t("momentsLikedByCount", { value1: count });
  const shown = [...ids].slice(0, mostNames);
  const names = shown.map((id) => people.party(id)?.name || AppStrings.t("momentsUnknown"));
  const value1 = names.join(AppStrings.t("listSeparator"));
  const others = count - shown.length;
  if (others <= 0) return AppStrings.t("momentsUserLiked", { value1 });
  return AppStrings.t("momentsLikedByListWithOthers", { value1, value2: formatNumber(others) });
}
