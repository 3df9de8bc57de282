import { reportError } from "../../base/reportError.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { TdLostError } from "../../tdlib/TdLostError.ts";
import type { TdFunctionName, TdObject, TdRequest } from "../../tdlib/TdObject.ts";

/** What a conversation needs of `TdClient`. */
export type ChatClient = Pick<
  TdClient,
  "activeClientId" | "queryTo" | "execute" | "subscribe" | "emitLocalUpdate"
>;

/**
 * The account that a conversation belongs to. Another one may be active by the time the last draft is
 * saved or a file is ready to be sent.
 */
export class ChatRequests {
  readonly clientId: number;

  constructor(readonly client: ChatClient) {
    this.clientId = client.activeClientId;
  }

  get isActive(): boolean {
    return this.client.activeClientId === this.clientId;
  }

  query<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdObject> {
    return this.client.queryTo(request, this.clientId);
  }

  /** The answer, or undefined when TDLib refuses or can't be reached. */
  async ask<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdObject | undefined> {
    try {
      return await this.query(request);
    } catch (error) {
      if (!(error instanceof TdError || error instanceof TdLostError)) reportError(error);
      return undefined;
    }
  }
}
