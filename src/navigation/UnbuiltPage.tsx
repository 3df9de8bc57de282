import type { PageName } from "./Pages.ts";

/** Stands for a page whose feature isn't built yet. */
export function UnbuiltPage({ name }: { name: PageName }) {
  return <p>{name}</p>;
}
