import type { World } from "../state/World.ts";
import { idOf } from "./people.ts";
import { addStranger } from "./strangers.ts";

const firstId = 1_690_000_000;
const count = 130;

/** Whom Mara doesn't want to hear of: more than fit on one page. */
export function keepOut(world: World): void {
  for (let index = 0; index < count; index++) {
    addStranger(world, firstId + index, index);
    world.users.blocked.add(firstId + index);
  }
  world.privacy.set("userPrivacySettingAllowCalls", {
    "@type": "userPrivacySettingRules",
    rules: [
      { "@type": "userPrivacySettingRuleAllowUsers", user_ids: [idOf("goran")] },
      { "@type": "userPrivacySettingRuleAllowContacts" },
    ],
  });
}
