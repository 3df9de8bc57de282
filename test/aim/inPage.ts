/** Runs in the page: knows what somebody aims at there, and what their press reaches. */
export interface Hand {
  /** Chooses one of the things that can be pressed; null when there are none. */
  choose(share: number): { readonly x: number; readonly y: number; readonly what: string } | null;
  /** What the keyboard would press now. */
  chooseFocused(): string | null;
  /** Forgets what was reached before. */
  begin(): void;
  /** What is wrong with what the press reached: something else was aimed at, or nothing was reached in peace. */
  judge(wasQuiet: boolean): string | null;
}

export function giveHand(): void {
  const things =
    "a, button, input, textarea, select, label, summary, [contenteditable], [role=option], [role=tab], [role=switch], [role=checkbox]";
  /** What ends the walk, or leads out of the program. */
  const tooMuch =
    /loading…|log out|leave|clear|remove account|add account|language|decoy|lock|pin\b|delete account|camera|photo|file|image|reset|restore|terminate|update|window|scale|backup|record|voice|screen/i;
  const numbers = /[\d:,.%]+/g;
  /** Whoever takes longer, in milliseconds, has seen what came meanwhile. */
  const noticing = 600;
  /** Words that live, such as counts and last messages, are no part of a thing's name. */
  const nameOf = (thing: Element) => {
    if (thing.matches("[role=option]")) return thing.id.replace(/^.*?(?=-?\d*$)/, "row ");
    if (thing.matches("input, textarea, [contenteditable]")) return `field ${thing.ariaLabel}`;
    return `${thing.ariaLabel ?? thing.textContent}`
      .replace(numbers, "")
      .replace(/\S+ \S+ is typing.*/, "")
      .trim()
      .slice(0, 60);
  };
  const ownerOf = (thing: Element) => {
    const owner = thing.closest(
      "[data-message], [data-bubble-row], article, li, [data-modal], [role=listbox], footer",
    );
    const id = thing.closest("[role=option]")?.id;
    return { owner, id };
  };
  const read = (thing: Element) => ({
    thing,
    name: nameOf(thing),
    ...ownerOf(thing),
    words: thing.textContent,
  });

  let aimed: ReturnType<typeof read> | null = null;
  let aimedAt = 0;
  const aimAt = (thing: Element) => {
    aimedAt = performance.now();
    aimed = read(thing);
    return aimed;
  };
  let reached: (ReturnType<typeof read> & { type: string; time: number })[] = [];
  const note = (event: Event) => {
    if (event instanceof KeyboardEvent && event.key !== "Enter") return;
    const target = event.target as Element;
    const thing = target.closest(things);
    // A list has the keyboard for its rows.
    const row = target.getAttribute("aria-activedescendant");
    const real = row ? document.getElementById(row) : thing;
    if (real && !real.matches("[data-modal] > *"))
      reached.push({ ...read(real), type: event.type, time: event.timeStamp });
  };
  // After those of the window, which keep what isn't for anybody.
  document.addEventListener("click", note, true);
  document.addEventListener("keydown", note, true);

  const hand: Hand = {
    choose(share) {
      const spots = [...document.querySelectorAll(things)].flatMap((thing) => {
        const { left, right, top, bottom } = thing.getBoundingClientRect();
        const x = (Math.max(left, 0) + Math.min(right, innerWidth)) / 2;
        const y = (Math.max(top, 0) + Math.min(bottom, innerHeight)) / 2;
        if (right - left < 4 || bottom - top < 4) return [];
        if (document.elementFromPoint(x, y)?.closest(things) !== thing) return [];
        if (
          thing.matches(":disabled, [type=file]") ||
          tooMuch.test(`${thing.ariaLabel} ${thing.textContent}`)
        )
          return [];
        return [{ x, y, thing }];
      });
      // Of each kind as often, or the hand would mostly be among the chats.
      const kinds = Map.groupBy(spots, ({ thing }) => `${thing.closest("[class]")?.className}`);
      const kind = [...kinds.values()][Math.floor(share * kinds.size)];
      const spot = kind?.[Math.floor(((share * kinds.size) % 1) * kind.length)];
      if (!spot) return null;
      const { name, words } = aimAt(spot.thing);
      return { x: spot.x, y: spot.y, what: `${name} (${words.slice(0, 40)})` };
    },
    chooseFocused() {
      const focused = document.activeElement;
      const row = focused?.getAttribute("aria-activedescendant");
      const thing = row ? document.getElementById(row) : focused;
      if (!thing?.matches(things) || tooMuch.test(`${thing.ariaLabel} ${thing.textContent}`)) return null;
      return aimAt(thing).name;
    },
    begin() {
      reached = [];
    },
    judge(wasQuiet) {
      const [hit] = reached;
      const { thing, name, owner, id, words } = aimed!;
      const isThere = thing.isConnected && !thing.closest("[inert]");
      if (!hit)
        return wasQuiet && isThere ? `A press on "${name}" (${words.slice(0, 60)}) did nothing` : null;
      if (hit.time - aimedAt > noticing || (hit.thing === thing && hit.name === name)) return null;
      // Drawn anew, but the same for whoever looks at it.
      if (hit.name === name && (hit.owner === owner || hit.words === words) && hit.id === id) return null;
      const others = `${hit.type} "${hit.name}" (${hit.words.slice(0, 80)})`;
      return `Aimed at "${name}" (${words.slice(0, 80)}), hit ${others}`;
    },
  };
  Object.assign(window, { hand });
}
