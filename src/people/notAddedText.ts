import { AppStrings } from "../l10n/AppStrings.ts";
import { refusalText } from "../l10n/refusalText.ts";
import type { NotAdded } from "./addMembers.ts";
import type { People } from "./People.ts";

/** Names those who couldn't be added, together with all who share their reason. */
export function notAddedText(notAdded: readonly NotAdded[], people: Pick<People, "nameOf">): string {
  const namesByReason = new Map<string, string[]>();
  for (const { userId, needsPremium, refusal } of notAdded) {
    // Whoever is left out without a word doesn't let everybody add them.
    const reason = needsPremium ? "premium" : refusalText(refusal ?? "USER_PRIVACY_RESTRICTED");
    namesByReason.set(reason, [...(namesByReason.get(reason) ?? []), people.nameOf(userId)]);
  }
  return [...namesByReason]
    .map(([reason, names]) => {
      const value1 = names.join(AppStrings.t("listSeparator"));
      if (reason === "premium") return AppStrings.t("addMembersNeedPremium", { value1 });
      return [AppStrings.t("addMembersNotAdded", { value1 }), reason].filter(Boolean).join("\n");
    })
    .join("\n\n");
}
