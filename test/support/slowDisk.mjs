// For `node --import`: what the program wants safely on the disk takes so many milliseconds more to get there.

import { open } from "node:fs/promises";

const file = await open(import.meta.filename);
const handles = Object.getPrototypeOf(file);
await file.close();
const { sync } = handles;
handles.sync = async function () {
  await new Promise((resolve) => setTimeout(resolve, Number(process.env.DISK_MS)));
  return sync.call(this);
};
