import type {
  $FunctionInputByName,
  $FunctionName,
  $FunctionResultByName,
} from "../../protocol/generated/td.ts";

/** A decoded TDLib object of any class: "@type" names it, fields are in snake_case. Read it with `TdJson`. */
export type TdObject = { readonly [key: string]: unknown };

/** A request as TDLib declares it; the compiler checks its fields by "@type". */
export type TdRequest<K extends $FunctionName = $FunctionName> = { readonly "@type": K } & Omit<
  $FunctionInputByName[K],
  "@type"
>;

/** What TDLib answers to a request. */
export type TdAnswer<K extends $FunctionName> = $FunctionResultByName[K];

export type { $FunctionName as TdFunctionName } from "../../protocol/generated/td.ts";
