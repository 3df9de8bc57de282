import {
  createTestPlatform,
  type TestPlatform,
  type TestPlatformOptions,
} from "../../platform/testing/createTestPlatform.ts";
import { TdClient } from "../TdClient.ts";
import { ScriptedBindings } from "./ScriptedBindings.ts";

export interface TestClient {
  readonly client: TdClient;
  readonly library: ScriptedBindings;
  readonly platform: TestPlatform;
}

/** A started `TdClient` over a scripted library; the active account has client id 1 and slot 0. */
export async function startTestClient(options: TestPlatformOptions = {}): Promise<TestClient> {
  const library = new ScriptedBindings().answer("setTdlibParameters", { "@type": "ok" });
  const platform = createTestPlatform(options);
  const client = new TdClient(library, platform);
  await client.start();
  library.clearSent();
  return { client, library, platform };
}
