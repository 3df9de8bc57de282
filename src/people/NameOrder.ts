import { currentLocalization } from "../l10n/currentLocalization.ts";

const nobody: ReadonlyMap<number, string> = new Map();

/** Puts users or chats into the order of their names, as readers of the program's language expect it. */
export class NameOrder {
  private names = nobody;
  private sorted: readonly number[] = [];
  private language = "";

  /** Ids by name. The list is the same object as last time when nobody came, left or has another name. */
  sort(names: ReadonlyMap<number, string>): readonly number[] {
    const { tag } = currentLocalization.value;
    if (tag === this.language && isSame(names, this.names)) return this.sorted;
    const { compare } = new Intl.Collator(tag);
    // In the order of last time there is hardly anything to sort when one name of thousands changed.
    const stayed = this.sorted.filter((id) => names.has(id));
    const came = [...names.keys()].filter((id) => !this.names.has(id));
    this.sorted = [...stayed, ...came].sort((a, b) => compare(names.get(a)!, names.get(b)!) || a - b);
    this.names = names;
    this.language = tag;
    return this.sorted;
  }
}

function isSame(names: ReadonlyMap<number, string>, others: ReadonlyMap<number, string>): boolean {
  if (names === others) return true;
  if (names.size !== others.size) return false;
  for (const [id, name] of names) if (others.get(id) !== name) return false;
  return true;
}
