import type { Update } from "../../protocol/generated/td.ts";
import type { LocalUpdate } from "./LocalUpdate.ts";

/** What TDLib, or the program itself, tells of an account. */
export type TdUpdate = Update | LocalUpdate;

type TdUpdateName = TdUpdate["@type"];

/** The update of this name. */
export type TdUpdateOf<T extends TdUpdateName> = Extract<TdUpdate, { readonly "@type": T }>;
