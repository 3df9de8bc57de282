import { afterEach, expect, it, vi } from "vitest";
import { reportError, setErrorReporter } from "../base/reportError.ts";
import { createTestPlatform } from "../platform/testing/createTestPlatform.ts";
import { startCrashReports } from "./startCrashReports.ts";

afterEach(() => vi.restoreAllMocks());

it("reports each uncaught error once, whichever way it comes, and not its own failures", async () => {
  vi.spyOn(console, "error").mockReturnValue();
  const page = new EventTarget();
  const reported: string[] = [];
  const platform = createTestPlatform({
    settings: { telemetryUrl: "https://telemetry.test" },
    http: ({ body }) => {
      reported.push(JSON.parse(body!).error);
      throw new Error("unreachable");
    },
  });
  startCrashReports(platform, page as Window);
  const broken = Object.assign(new Error(), { stack: "broken" });
  reportError(broken);
  page.dispatchEvent(Object.assign(new Event("error"), { error: broken }));
  page.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason: "refused" }));
  await new Promise((resolve) => setTimeout(resolve));
  setErrorReporter((error) => console.error(error));
  expect(reported).toEqual(["broken", "refused"]);
});
