const startLength = 3;

/** Finds out whether a text holds one of many keywords: a downloaded list may have thousands. */
export class KeywordIndex {
  /** Those that begin alike. */
  private readonly byStart = new Map<string, string[]>();

  constructor(keywords: Iterable<string>) {
    for (const keyword of keywords) {
      const start = keyword.slice(0, startLength);
      const others = this.byStart.get(start);
      if (others) others.push(keyword);
      else this.byStart.set(start, [keyword]);
    }
  }

  hasOneIn(text: string): boolean {
    for (let at = 0; at < text.length; at++)
      for (let length = 1; length <= startLength; length++)
        if (this.byStart.get(text.slice(at, at + length))?.some((keyword) => text.startsWith(keyword, at)))
          return true;
    return false;
  }
}
