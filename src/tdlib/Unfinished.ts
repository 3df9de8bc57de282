import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Reader } from "../base/Reader.ts";
import { putAside } from "../platform/putAside.ts";
import { readStored } from "../platform/readStored.ts";
import { remember } from "../platform/remember.ts";
import { perAccount } from "./perAccount.ts";
import type { TdAccount } from "./TdAccount.ts";
import { TdJson } from "./TdJson.ts";

/** Something that the user began to make. It outlives everything but their own decision: they finish it, or throw it away. */
export class Unfinished<T> extends ChangeNotifier {
  private known: { readonly text: string | undefined; readonly content?: T } = { text: undefined };

  /** Gives the account's unfinished thing of one kind, for each thing that it is about. */
  static kind<T>(kind: string, read: Reader<T>) {
    return perAccount(
      (td: TdAccount, about: string | number) => new Unfinished<T>(td, `unfinished.${kind}.${about}`, read),
    );
  }

  constructor(
    private readonly td: Pick<TdAccount, "preferences">,
    private readonly key: string,
    private readonly read: Reader<T>,
  ) {
    super();
  }

  /** The same object until it changes. */
  get content(): T | undefined {
    const { preferences } = this.td;
    const text = preferences.getString(this.key);
    if (text !== this.known.text)
      this.known = { text, content: readStored(preferences, this.key, this.read) };
    return this.known.content;
  }

  keep(content: T | undefined): void {
    const { preferences } = this.td;
    const text = content === undefined ? undefined : TdJson.encode(content as never);
    const before = preferences.getString(this.key);
    if (text === before) return;
    // Another version knows what it is.
    if (before !== undefined && this.content === undefined) {
      if (text === undefined) return;
      putAside(preferences, this.key);
    }
    remember(preferences, this.key, text);
    this.notifyListeners();
  }
}
