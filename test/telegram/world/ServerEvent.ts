import type { Query, Written } from "../scheme/Tl.ts";

/** By which the list of events can be narrowed. */
export type EventKind = Exclude<
  keyof NonNullable<Query<"channels.getAdminLog">["events_filter"]>,
  "_" | "flags"
>;

/** What somebody did in a channel or large group, as its administrators can read it. */
export interface ServerEvent {
  readonly id: number;
  readonly date: number;
  readonly actor: number;
  readonly kind: EventKind;
  readonly action: Written<"ChannelAdminLogEventAction">;
}
