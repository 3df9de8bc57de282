import { ChangeNotifier } from "../base/ChangeNotifier.ts";

/** What was typed and chosen on a page, by name. */
export class PageState extends ChangeNotifier {
  private readonly values = new Map<string, unknown>();

  get<T>(name: string, initial: T): T {
    return this.values.has(name) ? (this.values.get(name) as T) : initial;
  }

  set(name: string, value: unknown): void {
    this.values.set(name, value);
    this.notifyListeners();
  }
}
