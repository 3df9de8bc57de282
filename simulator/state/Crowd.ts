import type * as td from "../../protocol/generated/td.ts";
import { seedOf } from "../core/random.ts";
import { addStranger, strangerName } from "../world/strangers.ts";
import { memberOf, ordinaryMember } from "./members.ts";
import type { World } from "./World.ts";

/** The many members of a group whom the user doesn't know. Each is made when somebody first looks at them. */
export class Crowd {
  private readonly firstId: number;
  private readonly gone = new Set<number>();

  constructor(
    private readonly world: World,
    title: string,
    private readonly size: number,
  ) {
    this.firstId = 6_000_000_000 + (seedOf(title) % 10_000) * 1_000_000;
  }

  /** Those from `start` on whom the search finds. */
  find(fits: (name: string) => boolean, start: number, limit: number): td.chatMember[] {
    const found: td.chatMember[] = [];
    let skipped = 0;
    for (let index = 0; index < this.size && found.length < limit; index++) {
      if (this.gone.has(index) || !fits(strangerName(index))) continue;
      if (skipped++ >= start) found.push(this.member(index));
    }
    return found;
  }

  count(fits: (name: string) => boolean): number {
    let count = 0;
    for (let index = 0; index < this.size; index++)
      if (!this.gone.has(index) && fits(strangerName(index))) count++;
    return count;
  }

  /** Whoever changes is known from then on. */
  take(userId: number): td.chatMember | undefined {
    const index = userId - this.firstId;
    if (index < 0 || index >= this.size || this.gone.has(index)) return undefined;
    this.gone.add(index);
    return this.member(index);
  }

  private member(index: number): td.chatMember {
    const id = this.firstId + index;
    if (!this.world.users.find(id)) addStranger(this.world, id, index);
    return memberOf(id, ordinaryMember, this.world.now() - 86_400 - index * 60);
  }
}
