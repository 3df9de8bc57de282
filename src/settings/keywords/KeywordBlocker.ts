import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { fetchBytes } from "../../platform/fetchBytes.ts";
import { type HttpService, platform } from "../../platform/Platform.ts";
import type { Preferences, PreferenceValue } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import { type KeywordRule, parseRule } from "./KeywordRule.ts";
import { starterKeywords } from "./starterKeywords.ts";

const keywordsKey = "spamBlockKeywords";
const listUrlKey = "spamBlockKeywordListUrl";
const filteringKey = "spamBlockKeywordsEnabled";

const listSizeLimit = 4 * 1024 * 1024;
/** A downloaded list may hold any number of expressions: what they take together of one call. */
const expressionsLimitMs = 100;

/** Tells which texts the user doesn't want to see, by a list of rules. */
export class KeywordBlocker extends ChangeNotifier {
  private list: readonly string[] = [];
  /** In the order in which they are asked; made when first needed after a change. */
  private rules: readonly KeywordRule[] | null = null;
  private url = "";
  private isFiltering: boolean;

  constructor(private readonly preferences: Preferences) {
    super();
    this.setList(normalize(preferences.getStringList(keywordsKey) ?? []));
    this.url = (preferences.getString(listUrlKey) ?? "").trim();
    this.isFiltering = preferences.getBool(filteringKey) ?? true;
  }

  /** A new list object after each change. */
  get keywords(): readonly string[] {
    return this.list;
  }

  /** Where more rules can be fetched. */
  get listUrl(): string {
    return this.url;
  }

  get filteringEnabled(): boolean {
    return this.isFiltering;
  }

  matches(text: string): boolean {
    if (!this.isFiltering || this.list.length === 0 || text.trim() === "") return false;
    this.rules ??= this.list.map(parseRule).sort((a, b) => Number(a.isExpression) - Number(b.isExpression));
    const message = { text, lowerCase: text.toLowerCase() };
    let deadline = 0;
    for (const rule of this.rules) {
      if (rule.isExpression) {
        const now = performance.now();
        deadline ||= now + expressionsLimitMs;
        if (now > deadline) return false;
      }
      if (rule.matches(message)) return true;
    }
    return false;
  }

  add(rule: string): void {
    const list = normalize([...this.list, rule]);
    if (list.length > this.list.length) this.save(list);
  }

  remove(rule: string): void {
    const removed = rule.toLowerCase();
    const list = this.list.filter((other) => other.toLowerCase() !== removed);
    if (list.length < this.list.length) this.save(list);
  }

  replaceAll(rules: readonly string[]): void {
    this.save(normalize(rules));
  }

  ensureStarterKeywords(): void {
    if (this.list.length === 0) this.replaceAll(starterKeywords);
  }

  setFilteringEnabled(value: boolean): void {
    if (value === this.isFiltering) return;
    this.isFiltering = value;
    this.store(filteringKey, value);
    this.notifyListeners();
  }

  setListUrl(text: string): void {
    this.url = text.trim();
    this.store(listUrlKey, this.url);
    this.notifyListeners();
  }

  /** Adds the rules that the list at `listUrl` has and the user hasn't; resolves with their number. */
  async refreshFromUrl(http: HttpService = platform().http): Promise<number> {
    const { url } = this;
    if (!URL.canParse(url) || !/^https?:$/.test(new URL(url).protocol))
      throw new Error("Invalid keyword list URL");
    const bytes = await fetchBytes(http, {
      url,
      headers: { accept: "text/plain,*/*" },
      maxBytes: listSizeLimit,
    });
    const document = new TextDecoder("utf-8", { fatal: true }).decode(bytes);
    const before = this.list.length;
    this.save(normalize([...this.list, ...rulesIn(document)]));
    return this.list.length - before;
  }

  private save(list: readonly string[]): void {
    this.setList(list);
    this.store(keywordsKey, list);
    this.notifyListeners();
  }

  private setList(list: readonly string[]): void {
    this.list = list;
    this.rules = null;
  }

  private store(key: string, value: PreferenceValue): void {
    remember(this.preferences, key, value);
  }
}

/** Without blanks around them, without empty ones, and of those that differ only in case the first. */
function normalize(rules: readonly string[]): string[] {
  const byLowerCase = new Map<string, string>();
  for (const rule of rules.map((text) => text.trim())) {
    const key = rule.toLowerCase();
    if (rule !== "" && !byLowerCase.has(key)) byLowerCase.set(key, rule);
  }
  return [...byLowerCase.values()];
}

/** One rule a line; lines that begin with "#" or "//" are comments. */
function rulesIn(document: string): string[] {
  return document.split(/\r?\n/).filter((line) => !/^\s*(#|\/\/)/.test(line));
}
