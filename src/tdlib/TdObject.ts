import type { $FunctionInputByName, $FunctionName } from "../../protocol/generated/td.ts";

/** A decoded TDLib object: "@type" names its class, fields are in snake_case. Read it with `TdJson`. */
export type TdObject = { readonly [key: string]: unknown };

/** A request as TDLib declares it; the compiler checks its fields by "@type". */
export type TdRequest<K extends $FunctionName = $FunctionName> = { readonly "@type": K } & Omit<
  $FunctionInputByName[K],
  "@type"
>;

export type { $FunctionName as TdFunctionName } from "../../protocol/generated/td.ts";
