/*
 * Builds three keepers of half-made profile choices per account, one for the birthday and two for
 * colors, which the profile's edit actions hand to their pickers.
 */
import { Reader } from "../../base/Reader.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";
import type { WheelDate } from "./askBirthday.tsx";

const { number } = Reader;
/**
 * One kind serves both colors; the keys "name" and "profile" keep them apart.
 */
const unfinishedColor = Unfinished.kind("color", number);
const unfinishedBirthday = Unfinished.kind(
  "birthday",
  Reader.fields<WheelDate>({ day: number, month: number, year: number }),
);

/** What the user was choosing for the profile, or chose and was refused. */
export const unfinishedProfile = perAccount((td: TdAccount) => ({
  birthday: unfinishedBirthday(td, "own"),
  nameColor: unfinishedColor(td, "name"),
  profileColor: unfinishedColor(td, "profile"),
}));
