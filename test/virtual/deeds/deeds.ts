import { accounts } from "./accounts.ts";
import { answering } from "./answering.ts";
import { attaching } from "./attaching.ts";
import { belonging } from "./belonging.ts";
import { changing } from "./changing.ts";
import { choosing } from "./choosing.ts";
import type { Deed } from "./Deed.ts";
import { elsewhere } from "./elsewhere.ts";
import { ending } from "./ending.ts";
import { forms } from "./forms.ts";
import { minding } from "./minding.ts";
import { publishing } from "./publishing.ts";
import { speaking } from "./speaking.ts";
import { switching } from "./switching.ts";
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
  ...accounts,
  ...belonging,
  ...forms,
  ...minding,
  ...speaking,
  ...switching,
  ...ending,
];
