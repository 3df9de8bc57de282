import type { TdAccount } from "./TdAccount.ts";

/** A number among TDLib's options; 0 when it has none of that name. */
export async function integerOption(td: Pick<TdAccount, "ask">, name: string): Promise<number> {
  const option = await td.ask({ "@type": "getOption", name });
  return option?.["@type"] === "optionValueInteger" ? Number(option.value) : 0;
}
