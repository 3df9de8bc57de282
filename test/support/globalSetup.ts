import type { TestProject } from "vitest/node";
import { servePages } from "./servePages.ts";

declare module "vitest" {
  interface ProvidedContext {
    readonly pages: string;
  }
}

/** One build and one server of the pages for all browser tests. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const server = await servePages();
  project.provide("pages", server.address(""));
  return server.close;
}
