import type { Disposable } from "../base/Disposable.ts";
import { startWait } from "../base/passedTime.ts";
import { presentTime } from "../base/presentTime.ts";
import { currentLocalization } from "./currentLocalization.ts";

const lookMs = 10_000;
/** It takes Telegram a moment to say by how much a clock is wrong. */
const settleMs = 1000;

/** The day that all texts were last asked for, once that is followed. */
let shownDay: string | undefined;
let shownZone: string;
let next: Disposable | undefined;

/** The present day, for texts that say "today": they are asked for again when it becomes another one. */
export function today(): Date {
  const now = new Date(presentTime());
  // Whoever asks before `look` has seen it would have another day than those beside them.
  if (shownDay && shownDay !== now.toDateString()) {
    shownDay = "";
    lookIn(0);
  }
  return now;
}

/** Texts say "today" and when something was: on another day, or in another time zone, they are all asked for again. */
export function followCalendar(): void {
  shownDay = new Date(presentTime()).toDateString();
  shownZone = zoneNow();
  lookIn(settleMs);
}

function look(): void {
  const time = presentTime();
  const day = new Date(time).toDateString();
  const zone = zoneNow();
  const isNew = day !== shownDay || zone !== shownZone;
  [shownDay, shownZone] = [day, zone];
  if (isNew) currentLocalization.renew();
  const untilMidnight = new Date(time).setHours(24, 0, 0, 0) - time;
  // Nothing tells of the machine's journeys, nor when its clock is set.
  lookIn(Math.min(isNew ? settleMs : lookMs, untilMidnight));
}

function lookIn(ms: number): void {
  next?.dispose();
  next = startWait(ms, look);
}

const zoneNow = () => new Intl.DateTimeFormat().resolvedOptions().timeZone;
