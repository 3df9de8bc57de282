import type { UserPrivacySettingRule } from "../../../protocol/generated/td.ts";

type RuleName = UserPrivacySettingRule["@type"];

const ruleOf = {
  everyone: "userPrivacySettingRuleAllowAll",
  contacts: "userPrivacySettingRuleAllowContacts",
  nobody: "userPrivacySettingRuleRestrictAll",
} as const satisfies Record<string, RuleName>;

export type PrivacyVisibilityOption = keyof typeof ruleOf;

/** A privacy setting as people think of it. */
export interface PrivacyChoice {
  readonly visibility: PrivacyVisibilityOption;
  /** Who is let in or kept out whatever the visibility is. */
  readonly exceptions: readonly UserPrivacySettingRule[];
}

const general = new Set<RuleName>([...Object.values(ruleOf), "userPrivacySettingRuleRestrictContacts"]);

export const PrivacyVisibilityOption = {
  options: [
    { id: "everyone", label: "privacyVisibilityEveryone" },
    { id: "contacts", label: "privacyVisibilityContacts" },
    { id: "nobody", label: "privacyVisibilityNobody" },
  ],

  labelOf(visibility: PrivacyVisibilityOption): string {
    return PrivacyVisibilityOption.options.find(({ id }) => id === visibility)!.label;
  },

  /** Of Telegram's rules the first that fits somebody holds for them; whom none fits is kept out. */
  fromRules(rules: readonly UserPrivacySettingRule[]): PrivacyChoice {
    const names = Object.keys(ruleOf) as PrivacyVisibilityOption[];
    const first = rules.findIndex((rule) => names.some((name) => ruleOf[name] === rule["@type"]));
    const visibility = names.find((name) => ruleOf[name] === rules[first]?.["@type"]) ?? "nobody";
    return { visibility, exceptions: rules.filter((rule) => !general.has(rule["@type"])) };
  },

  toRules({ visibility, exceptions }: PrivacyChoice): UserPrivacySettingRule[] {
    return [...exceptions, { "@type": ruleOf[visibility] }];
  },
} as const;
