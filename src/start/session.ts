import type { SessionEnd } from "../../protocol/HostServices.ts";
import { delay } from "../base/timing.ts";
import { DirectoryStorage } from "../platform/host/DirectoryStorage.ts";
import { BusyError, HostConnection } from "../platform/host/HostConnection.ts";
import { pageWork } from "../platform/pageWork.ts";
import { showNotice } from "./notice.ts";
import { noticeText } from "./noticeText.ts";

const { ofTab } = DirectoryStorage;
const takeOverKey = "takeOver";
const reloadsKey = "reloads";
const maxReloads = 3;
const reloadPeriodMs = 60_000;
const readingMs = 1500;

/** The session of this page; never when another window keeps the program. */
export async function openSession(): Promise<HostConnection> {
  const takeOver = ofTab.get(takeOverKey) !== null;
  ofTab.set(takeOverKey, null);
  try {
    return await HostConnection.open({ takeOver });
  } catch (error) {
    if (error instanceof BusyError) askToTakeOver("openElsewhere");
    else await explainEnd((error as Error).message as SessionEnd);
    return new Promise(() => {});
  }
}

/**
 * Says why the program can't go on, and loads the page anew where that helps: the library tells most
 * things only once, so a page without its library can't pick up where it was.
 */
export async function explainEnd(reason: SessionEnd | "broken"): Promise<void> {
  if (reason === "takenOver") askToTakeOver("takenOver");
  else if (reason === "libraryMissing" || reason === "diskFull") showNotice(noticeText(reason), tryAgain());
  else if (reason === "hostStopped" || !(await isHostThere())) showNotice(noticeText("stopped"));
  else if (mayReload()) {
    showNotice(noticeText("reconnecting"));
    await Promise.all([delay(readingMs), pageWork.whenDone()]);
    location.reload();
  } else showNotice(noticeText("broken"), tryAgain());
}

function askToTakeOver(text: "openElsewhere" | "takenOver"): void {
  showNotice(noticeText(text), {
    label: noticeText("useHere"),
    run: () => {
      ofTab.set(takeOverKey, true);
      location.reload();
    },
  });
}

function tryAgain() {
  return { label: noticeText("tryAgain"), run: () => void pageWork.whenDone().then(() => location.reload()) };
}

async function isHostThere(): Promise<boolean> {
  const response = await fetch(location.href, { method: "HEAD" }).catch(() => null);
  return response?.ok ?? false;
}

/** A library that fails at every start must not make the page load itself for ever. */
function mayReload(): boolean {
  const now = Date.now();
  const earlier = ofTab.get<readonly number[]>(reloadsKey) ?? [];
  const recent = earlier.filter((time) => Math.abs(now - time) < reloadPeriodMs);
  if (recent.length >= maxReloads) {
    ofTab.set(reloadsKey, null);
    return false;
  }
  ofTab.set(reloadsKey, [...recent, now]);
  return true;
}
