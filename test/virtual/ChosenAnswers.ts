import type { Walk } from "./Walk.ts";
import { nameOf, type Place } from "./Words.ts";

/** Which message the next one answers, in each place where the user chose one. */
export class ChosenAnswers {
  private readonly chosen = new Map<string, { readonly id: number; readonly at: number }>();

  choose(place: Place, id: number, at: number): void {
    this.chosen.set(nameOf(place), { id, at });
  }

  forget(place: Place): void {
    this.chosen.delete(nameOf(place));
  }

  /** Everything stopped before the disk had them. */
  forgetSince(time: number): void {
    for (const [name, { at }] of this.chosen) if (at > time) this.chosen.delete(name);
  }

  /** In the open chat it is still chosen, however often the program ended since. */
  judge(walk: Walk): void {
    const { model, place } = walk;
    const id = this.chosen.get(nameOf(place))?.id;
    if (id === undefined || model!.editing || !walk.chatAt(place).messages.get(id)) return;
    const present = model!.writing.answered?.id;
    if (present !== id) walk.fault(`${nameOf(place)} doesn't answer ${id} any more, but ${present}`);
  }
}
