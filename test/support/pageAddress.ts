import { inject } from "vitest";

/** The address of an HTML file of the repository, which shows views without the host. */
export function pageAddress(file: string): string {
  return new URL(file, inject("pages")).href;
}
