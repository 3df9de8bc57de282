import { useEffect, useState } from "react";
import { TdClient } from "../tdlib/TdClient.ts";
import { TdJson } from "../tdlib/TdJson.ts";

/** Stands in for the program's views until they are there: shows that the library answers. */
export function App() {
  const [state, setState] = useState("Connecting…");
  useEffect(() => {
    const client = TdClient.shared;
    const subscription = client.subscribe().listen((update) => {
      if (update["@type"] !== "updateAuthorizationState") return;
      const next = TdJson.obj(update, "authorization_state");
      if (next) setState(TdJson.type(next) ?? "");
    });
    client.start().catch((error) => setState(String(error)));
    return () => subscription.dispose();
  }, []);
  return <main style={{ font: "16px system-ui", padding: 24 }}>{state}</main>;
}
