import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { ExplainedError } from "../../l10n/ExplainedError.ts";
import type { Preferences, PreferenceValue } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";
import { ServiceFailure, type WebServices } from "../../platform/WebServices.ts";
import { KeywordIndex } from "./KeywordIndex.ts";
import { type Expression, parseExpression } from "./parseExpression.ts";
import { starterKeywords } from "./starterKeywords.ts";

const keywordsKey = "spamBlockKeywords";
const listUrlKey = "spamBlockKeywordListUrl";
const filteringKey = "spamBlockKeywordsEnabled";

/** All rules are written with every other preference. */
const listSizeLimit = 512 * 1024;
/** A downloaded list may hold any number of expressions: what they take together of one call. */
const expressionsLimitMs = 100;

interface Rules {
  readonly keywords: KeywordIndex;
  readonly expressions: readonly Expression[];
}

/** Tells which texts the user doesn't want to see, by a list of rules. */
export class KeywordBlocker extends ChangeNotifier {
  private list: readonly string[] = [];
  /** Made when first needed after a change. */
  private rules: Rules | null = null;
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
    // Letters that nobody sees are put between others to get past rules.
    const visible = text.replace(/\p{Cf}/gu, "");
    return this.areMetBy(text) || (visible !== text && this.areMetBy(visible));
  }

  private areMetBy(text: string): boolean {
    this.rules ??= readRules(this.list);
    const { keywords, expressions } = this.rules;
    if (keywords.hasOneIn(text.toLowerCase())) return true;
    const deadline = expressions.length > 0 ? performance.now() + expressionsLimitMs : 0;
    for (const matches of expressions) {
      if (performance.now() > deadline) return false;
      if (matches(text)) return true;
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
  async refreshFromUrl(http: WebServices): Promise<number> {
    const { url } = this;
    if (!URL.canParse(url) || !/^https?:$/.test(new URL(url).protocol))
      throw new ExplainedError(AppStrings.t("keywordBlockerNoAddress"));
    const headers = { accept: "text/plain,*/*" };
    const document = await http.text({ door: "wordLists", url, headers, maxBytes: listSizeLimit });
    if (!isList(document)) throw new ServiceFailure("unreadable", "There is no keyword list");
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

function readRules(list: readonly string[]): Rules {
  const keywords: string[] = [];
  const expressions: Expression[] = [];
  for (const rule of list) {
    const expression = parseExpression(rule);
    if (expression) expressions.push(expression);
    else keywords.push(rule.toLowerCase());
  }
  return { keywords: new KeywordIndex(keywords), expressions };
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

/** Markup and data have lines too, which stand in many an honest message. */
function isList(document: string): boolean {
  const start = document.trimStart();
  if (/^<[a-z!?]/i.test(start)) return false;
  return !/^[[{]/.test(start) || !isJson(start);
}

function isJson(text: string): boolean {
  try {
    JSON.parse(text);
    return true;
  } catch {
    return false;
  }
}

/** One rule a line; lines that begin with "#" or "//" are comments. */
function rulesIn(document: string): string[] {
  return document.split(/\r?\n/).filter((line) => !/^\s*(#|\/\/)/.test(line));
}
