import { isAnswer } from "../../protocol/tdSocket.ts";
import { Slices } from "../../src/platform/host/Slices.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import type { TalkingLibrary } from "./IsolatedLibrary.ts";

interface Receiver {
  receive(object: TdObject): void;
  fail(error: Error): void;
}

/** Gives each client of a library what is meant for it. */
export class ClientHub {
  private readonly receivers = new Map<number, Receiver>();

  constructor(private readonly library: TalkingLibrary) {
    // As in the program, whoever waited for an answer goes on before anything newer is told.
    const lines = new Slices<string>((line) => {
      const object = TdJson.decode(line);
      if (object) this.receivers.get(TdJson.integer(object, "@client_id") ?? 0)?.receive(object);
    }, isAnswer);
    library.onReceive((text) => lines.add(text.split("\n")));
  }

  /** The new client's id. */
  open(receiver: Receiver): number {
    const id = this.library.createClientId();
    this.receivers.set(id, receiver);
    return id;
  }

  send(clientId: number, request: TdObject): void {
    this.library.send(clientId, TdJson.encode(request));
  }

  fail(error: Error): void {
    for (const receiver of this.receivers.values()) receiver.fail(error);
  }
}
