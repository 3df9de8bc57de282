import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { TdClient } from "../TdClient.ts";

/** How the active account stands with Telegram's servers. */
export class ConnectionStatus extends ChangeNotifier {
  constructor(private readonly client: Pick<TdClient, "changes" | "connectionState" | "subscribe">) {
    super();
    client.subscribe().listen((update) => {
      if (update["@type"] === "updateConnectionState") this.notifyListeners();
    });
    client.changes.listen(() => this.notifyListeners());
  }

  /** The key of what to tell the user; null while connected, and as long as nothing is known. */
  get textKey(): "callConnecting" | "proxyRescueWaiting" | null {
    switch (this.client.connectionState()) {
      case "connectionStateWaitingForNetwork":
        return "proxyRescueWaiting";
      case "connectionStateConnecting":
      case "connectionStateConnectingToProxy":
        return "callConnecting";
      default:
        return null;
    }
  }
}
