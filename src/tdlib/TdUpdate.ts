import type { Update } from "../../protocol/generated/td.ts";
import type { LocalUpdate } from "./LocalUpdate.ts";

/** What TDLib, or the program itself, tells of an account. */
export type TdUpdate = Update | LocalUpdate;

export type TdUpdateName = TdUpdate["@type"];

/** The update of this name. */
export type TdUpdateOf<T extends TdUpdateName> = Extract<TdUpdate, { readonly "@type": T }>;

/** What to do with each kind of update; those without a handler don't matter. */
export type TdUpdateHandlers<T extends TdUpdateName = TdUpdateName> = {
  readonly [Name in T]?: (update: TdUpdateOf<Name>) => void;
};

export function callHandler(handlers: TdUpdateHandlers, update: TdUpdate): void {
  const name = update["@type"];
  if (Object.hasOwn(handlers, name)) (handlers[name] as (of: TdUpdate) => void)(update);
}
