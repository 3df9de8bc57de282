import { Name } from "./Name.ts";

/** Enough for the largest accounts: each letter that is typed goes through all their names again. */
const mostNames = 30_000;
/** What is longer is no name but a text, and kept nowhere. */
const longestName = 200;
const names = new Map<string, Name>();

function nameOf(text: string): Name {
  if (text.length > longestName) return new Name(text);
  let name = names.get(text);
  if (name === undefined) {
    if (names.size >= mostNames) names.clear();
    name = new Name(text);
    names.set(text, name);
  }
  return name;
}

/**
 * What somebody typed to find something by its name: parts of it in any order, in whatever way they write its letters. All
 * searches of the program's own lists ask it.
 */
export class NameQuery {
  private readonly wanted: Name;

  constructor(text: string) {
    this.wanted = new Name(text);
  }

  /** Then everything fits. */
  get isBlank(): boolean {
    return this.wanted.letters.trim() === "";
  }

  /** How well a name fits: 0 when it doesn't, the most when it begins like that. */
  likeness(name: string): number {
    return nameOf(name).likeness(this.wanted);
  }

  /** The best first, else in the same order. */
  find<T>(items: readonly T[], likenessOf: (item: T) => number): readonly T[] {
    if (this.isBlank) return items;
    return items
      .map((item) => ({ item, likeness: likenessOf(item) }))
      .filter(({ likeness }) => likeness > 0)
      .sort((a, b) => b.likeness - a.likeness)
      .map(({ item }) => item);
  }
}
