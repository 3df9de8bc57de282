import type { TdAccount } from "./TdAccount.ts";

type Owner = TdAccount | { readonly td: TdAccount };

/**
 * Makes one thing for each account that asks for it, or for each key of an account. It outlives the page that asked
 * first and ends with the account: what it has to release goes into `td.resources`.
 */
export function perAccount<A extends Owner, K extends readonly (string | number | undefined)[], T>(
  make: (account: A, ...key: K) => T,
): (account: A, ...key: K) => T {
  const all = new WeakMap<Owner, Map<string, T>>();
  return (account, ...key) => {
    const own = all.get(account) ?? new Map<string, T>();
    all.set(account, own);
    const name = key.filter((part) => part !== undefined).join("/");
    if (!own.has(name)) own.set(name, make(account, ...key));
    return own.get(name)!;
  };
}
