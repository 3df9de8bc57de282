import type { userFullInfo } from "../../protocol/generated/td.ts";
import { SettingsFacts } from "../components/settings/SettingsFacts.tsx";
import { bioOf } from "./bioOf.ts";
import { birthdayText } from "./birthdayText.ts";

/** What the user tells everybody; what they don't is left out. */
export function FactsCard({ info }: { info: userFullInfo | undefined }) {
  const facts = {
    profileDetailBio: bioOf(info),
    profileDetailBirthday: birthdayText(info?.birthdate),
    profileDetailLocation: info?.business_info?.location?.address ?? "",
  };
  return <SettingsFacts facts={facts} />;
}
