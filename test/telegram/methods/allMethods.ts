import { chatLists } from "./chatLists.ts";
import { editing } from "./editing.ts";
import { files } from "./files.ts";
import { history } from "./history.ts";
import type { Methods } from "./Methods.ts";
import { people } from "./people.ts";
import { polls } from "./polls.ts";
import { reading } from "./reading.ts";
import { scheduled } from "./scheduled.ts";
import { sending } from "./sending.ts";
import { settings } from "./settings.ts";
import { threads } from "./threads.ts";
import { topics } from "./topics.ts";
import { updates } from "./updates.ts";

export const allMethods: Methods = {
  ...chatLists,
  ...editing,
  ...files,
  ...history,
  ...people,
  ...polls,
  ...reading,
  ...scheduled,
  ...sending,
  ...settings,
  ...threads,
  ...topics,
  ...updates,
};
