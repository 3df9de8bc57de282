declare const heard: {
  announced: { text: string; region: string; at: number }[];
  nameless: string[];
  before: Element | null;
};

/** Runs in the page from its beginning: notes what live regions say, and what gets the keyboard without a name. */
export function listenToRegions(): void {
  const live = "[role=status], [role=alert], [role=log], [aria-live]:not([aria-live=off])";
  const announced: typeof heard.announced = [];
  const nameless: string[] = [];
  Object.assign(window, { heard: { announced, nameless, before: null } });
  document.addEventListener("focusin", ({ target }) => {
    const title = (target as Element).getAttribute("aria-labelledby");
    // A screen reader says it now or never.
    if (title && !document.getElementById(title)?.textContent) nameless.push((target as Element).className);
  });
  const nameOf = (region: Element) => `${region.getAttribute("role") ?? "live"} ${region.className}`;
  new MutationObserver((changes) => {
    const said = new Map<Element, string>();
    for (const { target, addedNodes, type } of changes) {
      const region = (target instanceof Element ? target : target.parentElement)?.closest(live);
      if (!region || region.closest("[inert]")) continue;
      const added = type === "characterData" ? [target] : [...addedNodes];
      const text = added.map((node) => node.textContent?.trim() ?? "").join(" ");
      if (text) said.set(region, `${said.get(region) ?? ""} ${text}`.trim());
    }
    for (const [region, text] of said)
      announced.push({ text, region: nameOf(region), at: Math.round(performance.now()) });
  }).observe(document, { subtree: true, childList: true, characterData: true });
}

/** Runs in the page, before a key. */
export function rememberFocus(): void {
  heard.before = document.activeElement;
}

/** Runs in the page, on its own. What is wrong with where the keyboard is; undefined when nothing is. */
export function faultOfFocus(): string | undefined {
  const focused = document.activeElement as HTMLElement | null;
  if (!focused || focused === document.body) return "Nothing has the keyboard";
  const { ariaLabel, textContent, tagName, className } = focused;
  const about = () => `${tagName}.${className} "${(ariaLabel ?? textContent ?? "").trim().slice(0, 40)}"`;
  if (focused.closest("[inert], [hidden], [aria-hidden=true]"))
    return `${about()} has the keyboard, and is covered`;
  const { top, left, bottom, right } = focused.getBoundingClientRect();
  const isOutside = bottom <= 0 || right <= 0 || top >= innerHeight || left >= innerWidth;
  // Whoever pages on leaves it behind.
  if (!focused.checkVisibility() || (isOutside && focused !== heard.before))
    return `${about()} has the keyboard, and nobody sees it`;
  if (focused.tabIndex < 0 || focused.matches("input, textarea, [contenteditable], iframe")) return undefined;
  // A list marks the row that its keys are at, other things have a mark within or around them.
  const active = document.getElementById(focused.getAttribute("aria-activedescendant") ?? "-");
  const marked = active ?? focused;
  const candidates = [
    marked,
    marked.parentElement!,
    marked.parentElement!.parentElement!,
    ...marked.children,
  ];
  const isMarked = candidates.some((element) =>
    ["", "::before", "::after"].some((part) => {
      const { outlineStyle, outlineWidth, outlineColor, content, borderWidth } = getComputedStyle(
        element,
        part,
      );
      if (part && content !== "none" && borderWidth !== "0px") return true;
      return outlineStyle !== "none" && outlineWidth !== "0px" && !/, 0\)$/.test(outlineColor);
    }),
  );
  return isMarked ? undefined : `${about()} has the keyboard without a mark`;
}

/** Runs in the page, on its own. Undefined unless something beside what has the keyboard has the same name. */
export function twinOfFocus(): string | undefined {
  const controls = "button, input, [role=radio], [role=tab], [role=switch], [role^=menuitem]";
  const focused = document.activeElement!;
  const name = (one: Element) =>
    `${one.role ?? one.localName} "${(one.ariaLabel ?? one.textContent ?? "").trim()}"`;
  const around = focused.parentElement?.parentElement;
  if (!focused.matches(controls) || !around) return undefined;
  const twins = [...around.querySelectorAll(controls)].filter(
    (one) => one.checkVisibility() && name(one) === name(focused),
  );
  return twins.length > 1 ? `${name(focused)} stands beside another one of that name` : undefined;
}

/** How many layers lie over the pages. */
export function countLayers(): number {
  return document.querySelectorAll("[data-modal]:not([aria-hidden])").length;
}
