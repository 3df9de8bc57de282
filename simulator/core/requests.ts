import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";

type Plain = string | number | boolean | bigint;
type PlainOf<T> = [bigint] extends [T] ? string : T;
type ObjectKeys<T> = {
  [K in keyof T]-?: NonNullable<T[K]> extends Plain | readonly unknown[] ? never : K;
}[keyof T];

/**
 * A request or a part of one after reading: plain fields and lists are always there, as in TDLib;
 * 64-bit numbers are decimal texts.
 */
export type Received<T> = T extends Plain
  ? T
  : {
      readonly [K in Exclude<keyof T, ObjectKeys<T>>]-?: NonNullable<T[K]> extends readonly (infer E)[]
        ? readonly ([bigint] extends [E] ? string : Received<E>)[]
        : PlainOf<NonNullable<T[K]>>;
    } & { readonly [K in ObjectKeys<T>]?: Received<NonNullable<T[K]>> };

type Result<K extends td.$FunctionName> = td.$FunctionResultByName[K];

export type Handlers = {
  [K in td.$FunctionName]?: (
    account: Account,
    request: Received<td.$FunctionInputByName[K]>,
  ) => Result<K> | Promise<Result<K>>;
};

interface Registered {
  readonly handle: (account: Account, request: never) => unknown;
  /** "both": TDLib answers itself when it can, and the handler asks for the rest. */
  readonly answeredBy: "library" | "server" | "both";
}
export type Registry = { readonly [name: string]: Registered };

const register = (handlers: Handlers, answeredBy: Registered["answeredBy"]): Registry =>
  Object.fromEntries(
    Object.entries(handlers).map(([name, handle]) => [
      name,
      { handle: handle as Registered["handle"], answeredBy },
    ]),
  );

/** Requests that TDLib answers from what it knows, one after the other. */
export const local = (handlers: Handlers): Registry => register(handlers, "library");

/** Requests for which TDLib asks Telegram: they take their time, can be refused, and wait for a connection. */
export const server = (handlers: Handlers): Registry => register(handlers, "server");

/**
 * Requests that take their time only now and then, because a file has to be read or `account.askServer` called. Others
 * don't wait for them.
 */
export const mixed = (handlers: Handlers): Registry => register(handlers, "both");

/** TDLib's way to say no. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
    /** Telegram did it all the same: TDLib gave up too early. */
    readonly isDone = false,
  ) {
    super(message);
  }
}

export function refuse(code: number, message: string): never {
  throw new Refusal(code, message);
}

/** The request doesn't belong to the present step of signing in. */
export class UnexpectedCall extends Refusal {
  constructor() {
    super(400, "The call is unexpected");
  }
}

export const ok: td.ok = { "@type": "ok" };
