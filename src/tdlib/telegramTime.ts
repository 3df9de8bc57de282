import type { TdAccount } from "./TdAccount.ts";

/** Unix time as Telegram dates messages: the machine's own clock may be wrong. */
export async function telegramTime(td: Pick<TdAccount, "ask">): Promise<number> {
  const value = await td.ask({ "@type": "getOption", name: "unix_time" });
  return value?.["@type"] === "optionValueInteger" ? Number(value.value) : Math.floor(Date.now() / 1000);
}
