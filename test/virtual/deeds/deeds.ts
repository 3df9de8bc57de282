import { answering } from "./answering.ts";
import { attaching } from "./attaching.ts";
import { changing } from "./changing.ts";
import { choosing } from "./choosing.ts";
import type { Deed } from "./Deed.ts";
import { elsewhere } from "./elsewhere.ts";
import { ending } from "./ending.ts";
import { publishing } from "./publishing.ts";
import { writing } from "./writing.ts";

/** Everything that a walk may hold. */
export const deeds: readonly Deed[] = [
  ...writing,
  ...answering,
  ...publishing,
  ...changing,
  ...choosing,
  ...attaching,
  ...elsewhere,
  ...ending,
];
