// Runs in the page. It goes there as a text, so it can use nothing around it.

export interface ShownMessage {
  /** The words by which it is known; empty for what Telegram itself says. */
  readonly words: string;
  readonly quote: string | null;
  /** What became of it, and how others react. */
  readonly marks: readonly string[];
}

export interface ShownPage {
  /** The rows of the chat list. */
  readonly chats: readonly string[];
  /** Those of a list on the page: topics, or archived chats. */
  readonly rows: readonly string[];
  /** What the tab with the chats counts. */
  readonly badge: string;
  /** The same in the window's title. */
  readonly titleBadge: string;
  readonly messages: readonly ShownMessage[];
  /** Below a post, the newest first. */
  readonly comments: readonly string[];
  readonly pinned: string | null;
  /** What stands in the field for a new message. */
  readonly draft: string;
  /** So many messages are unread, as the button says that leads to them. */
  readonly unread: number | null;
  /** So many posts wait to be shown. */
  readonly newPosts: number;
  readonly isAtStart: boolean;
  readonly isAtEnd: boolean;
  /** Pixels of the list that lie below what is seen of it. */
  readonly below: number;
  /** The messages that the reader asked for are on their way. */
  readonly isLoading: boolean;
}

export function readShownPage(): ShownPage {
  const find = (selector: string) =>
    [...document.querySelectorAll(selector)].filter(
      (one) => one.checkVisibility() && !one.closest("[data-covered], [inert]"),
    );
  const label = (element: Element) => element.getAttribute("aria-label") ?? "";
  const wordsOf = (text: string) => [...text.matchAll(/m\d+\./g)].join(" ");
  const articles = find("main article");
  let scroller = articles[0]?.parentElement;
  while (scroller && scroller.tagName !== "SECTION") scroller = scroller.parentElement;
  const above = scroller?.scrollTop ?? 0;
  const below = scroller ? scroller.scrollHeight - scroller.clientHeight - above : 0;
  const unread = find("main button")
    .map((one) => one.textContent ?? "")
    .find((text) => /^\d+ new messages?$/.test(text));
  const [bar] = find('section[aria-label="Pinned Messages"]');
  const options = find("[role=option]");
  return {
    chats: options.filter((one) => !one.closest("main")).map(label),
    rows: options.filter((one) => one.closest("main")).map(label),
    badge: /\d.*/.exec(find("nav button")[0]?.textContent ?? "")?.[0] ?? "",
    titleBadge: /^\((\d+)\)/.exec(document.title)?.[1] ?? "",
    messages: articles.map((one) => {
      const quote = one.querySelector("button[data-aside]");
      return {
        words: wordsOf(label(one)),
        quote: quote && (wordsOf(quote.textContent ?? "") || quote.textContent),
        marks: [
          ...[...label(one).matchAll(/, (edited|read|(?:being |not )?sent)\b/g)].map(([, state]) => state!),
          ...[...one.querySelectorAll("div[data-aside] button")].map((chip) => chip.textContent ?? ""),
        ],
      };
    }),
    comments: find("main li").map((one) => wordsOf(one.textContent ?? "")),
    unread: unread ? Number.parseInt(unread, 10) : null,
    newPosts: Number.parseInt(find("main [role=status] button")[0]?.textContent ?? "0", 10),
    draft: wordsOf(find("main [role=textbox]").at(-1)?.textContent ?? ""),
    pinned: bar ? wordsOf(bar.textContent ?? "") : null,
    isAtStart: above < 2,
    isAtEnd: below < 2,
    below,
    isLoading: find("main [role=progressbar]").some((one) => !one.closest("article")),
  };
}
