// What runs in the page. Each function goes there as a text, so it can use nothing around it.

/** Something that its user can't read or reach, and where it is. */
export interface Sight {
  /**
   * Names the kind of fault. The test compares it with "ends in …" to let that kind pass in
   * extreme looks, so its wording counts.
   */
  readonly what: string;
  readonly text: string;
  /**
   * Whole CSS pixels from the window's upper left corner. The box becomes part of the fault's
   * text, so a fault that has moved between two looks no longer matches itself and is dropped.
   */
  readonly box: readonly [x: number, y: number, width: number, height: number];
}

/**
 * All that is cut off, broken, hidden below something else or out of reach in what the window shows now. What people wrote
 * has `dir="auto"`, and may end in "…".
 */
export function findHidden(): Sight[] {
  const found: Sight[] = [];
  const see = (what: string, text: string, { x, y, width, height }: DOMRect) =>
    found.push({
      what,
      text: text.replace(/\s+/g, " ").trim().slice(0, 50),
      box: [Math.round(x), Math.round(y), Math.round(width), Math.round(height)],
    });
  const sheet = new CSSStyleSheet();
  // What lets clicks through covers words all the same.
  sheet.replaceSync("* { pointer-events: auto !important }");
  // Hit tests skip elements without pointer events, so the sheet has to be in force before the
  // first of them and is taken out again at the end.
  document.adoptedStyleSheets.push(sheet);

  // Starts with the element itself and ends with the root. Null gives an empty list, on which
  // isBehindPanel relies for controls outside a message.
  const parents = (element: Element | null) => {
    const all: Element[] = [];
    for (let one = element; one; one = one.parentElement) all.push(one);
    return all;
  };
  // Computed styles are live, so a kept one stays right while the page is scrolled below.
  const styles = new Map<Element, CSSStyleDeclaration>();
  const styleOf = (element: Element) => {
    const style = styles.get(element) ?? getComputedStyle(element);
    styles.set(element, style);
    return style;
  };
  const cross = (a: DOMRect, b: DOMRect) =>
    new DOMRect(
      Math.max(a.left, b.left),
      Math.max(a.top, b.top),
      Math.min(a.right, b.right) - Math.max(a.left, b.left),
      Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top),
    );
  // Both sides must be larger than `least`, so an empty box fails even with the usual 0.
  const isThere = ({ width, height }: DOMRect, least = 0) => width > least && height > least;
  const pageBox = new DOMRect(0, 0, innerWidth, innerHeight);
  /** What is left of it between the edges of everything that it lies in. */
  const shown = (box: DOMRect, element: Element) =>
    parents(element).reduce(
      (left, one) => {
        const { overflowX, position } = styleOf(one);
        // The window cuts what overflows the root and the body, and the starting box has already
        // been crossed with the window.
        if (overflowX === "visible" || one === document.documentElement || one === document.body) return left;
        return position === "fixed" ? left : cross(left, one.getBoundingClientRect());
      },
      cross(box, pageBox),
    );
  const isPainted = (element: Element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
    !element.closest("[inert]");
  const hasHighContrast = matchMedia("(forced-colors: active)").matches;
  const covers = (element: Element) => {
    const { backgroundColor, backgroundImage, opacity, forcedColorAdjust } = styleOf(element);
    // The system takes gradients away.
    const isDrawn = !hasHighContrast || forcedColorAdjust === "none" || backgroundImage.includes("url(");
    // Finds the alpha in both notations: "rgba(0, 0, 0, 0.3)" gives 0.3 through the first group,
    // "color(srgb 0 0 0 / 0.3)" through the second. A colour without one counts as 1, so 0.3
    // doesn't cover and plain rgb does.
    const alpha = /^rgba\(.+, ([\d.]+)\)$|\/ ([\d.]+)\)$/.exec(backgroundColor);
    const isFilled = backgroundColor !== "transparent" && Number(alpha?.[1] ?? alpha?.[2] ?? 1) > 0.4;
    return (
      (isFilled || (backgroundImage !== "none" && isDrawn) || element.matches("img, canvas, video")) &&
      Number(opacity) > 0.4
    );
  };

  // One visible piece of a text. A node that wraps over three lines can give three of these.
  interface Line {
    readonly node: Text;
    readonly element: Element;
    readonly box: DOMRect;
  }
  const lines: Line[] = [];
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
    const element = node.parentElement!;
    if (!node.data.trim() || !isPainted(element) || element.closest("script, style, svg")) continue;
    // The range is shared by all nodes. The search for broken words narrows it, and this sets it
    // to a whole node again.
    range.selectNodeContents(node);
    const boxes = [...range.getClientRects()].filter((box) => isThere(box));
    const first = boxes[0];
    if (!first) continue;
    // Words outside `dir="auto"` are the program's own and are held to more: they may neither end
    // in dots nor break inside a word.
    const isOwn = !element.closest("[dir=auto]");
    // For screen readers alone.
    if (parents(element).some((one) => one.clientWidth === 1 && one.clientHeight === 1)) continue;

    const size = Number.parseFloat(styleOf(element).fontSize);
    // Has to be taken before the range is narrowed to single words below.
    const whole = range.getBoundingClientRect();
    /** What ends the text there, unless one can scroll on. */
    const edge = (axis: "overflowX" | "overflowY", isOver: (box: DOMRect, one: Element) => boolean) => {
      // Goes from the inside out, and the nearest box that decides wins: a scroller means that the
      // rest can be reached, a clipping box that the text crosses is the answer. Inline boxes
      // don't clip.
      for (const one of parents(element)) {
        const style = styleOf(one);
        if (style.display === "inline" || style[axis] === "visible") continue;
        if (/auto|scroll/.test(style[axis])) return undefined;
        if (isOver(one.getBoundingClientRect(), one)) return one;
      }
      return undefined;
    };
    // Height is tried only if nothing cuts the text sideways. It has more leeway, as line boxes
    // are often taller than their letters: at a font size of 16, up to 4.8 pixels may be lost.
    const cutter =
      edge("overflowX", ({ left, right }, { scrollWidth, clientWidth }) => {
        // A blank at the end of a line may hang out of it.
        return Math.max(left - whole.left, whole.right - right) > 1 && scrollWidth > clientWidth;
      }) ??
      edge("overflowY", ({ top, bottom }) => Math.max(top - whole.top, whole.bottom - bottom) > size * 0.3);
    // "More" shows the rest.
    const unfolds = cutter?.nextElementSibling?.matches("button");
    // A cutter of which no more than 2 pixels show is itself scrolled away or folded up, so its
    // text isn't reported as cut.
    if (cutter && !unfolds && isThere(shown(cutter.getBoundingClientRect(), cutter), 2)) {
      // Dots tell the reader that something is missing, so they are a fault in the program's own
      // words alone. A cut without dots is one in anybody's.
      const { textOverflow, webkitLineClamp } = styleOf(cutter);
      const hasDots = textOverflow === "ellipsis" || webkitLineClamp !== "none";
      if (!hasDots) see("cut off", node.data, whole);
      else if (isOwn) see("ends in …", node.data, whole);
    }

    // Pieces that are scrolled or clipped away drop out here, so the search for overlapping texts
    // below compares what is left of them in the window.
    const seen = boxes
      .map((box) => ({ node, element, box: shown(box, element) }))
      .filter(({ box }) => isThere(box, 2));
    lines.push(...seen);
    if (boxes.length > 1 && isOwn && seen.length > 0) {
      // A soft hyphen isn't among these characters, so it ends a match, and both halves of a
      // hyphenated word are tested by themselves.
      for (const { 0: word, index } of node.data.matchAll(/[\p{Script=Latin}\d.,'’]{2,}/gu)) {
        // After a place for a hyphen that one belongs to the letter.
        range.setStart(node, node.data[index - 1] === "\u00ad" ? index + 1 : index);
        range.setEnd(node, index + word.length);
        // A word on one line has one top, even if it has several boxes. Tops of 100 and 119 mean
        // that it was split between two lines.
        const tops = new Set(
          [...range.getClientRects()].filter((box) => isThere(box)).map(({ top }) => Math.round(top)),
        );
        if (tops.size > 1) see("broken word", word, range.getBoundingClientRect());
      }
    }

    const button = element.closest("button, [role=button], [role=tab], [role=option], a, input, select");
    // A text that was already found to be cut isn't measured against its button too. An inline
    // link wraps along with its text and has no box of its own to outgrow.
    if (button && !cutter && styleOf(button).display !== "inline") {
      const { left, top, right, bottom } = button.getBoundingClientRect();
      if (
        Math.max(left - whole.left, whole.right - right, top - whole.top, whole.bottom - bottom) >
        size * 0.25
      )
        see("larger than its button", node.data, whole);
    }
  }

  // Placeholders have no text node to put a range around, so their width is measured with the same
  // font on a canvas.
  const pen = new OffscreenCanvas(1, 1).getContext("2d")!;
  for (const field of document.querySelectorAll<HTMLInputElement>("input:placeholder-shown")) {
    if (!isPainted(field)) continue;
    const { paddingLeft, paddingRight } = styleOf(field);
    pen.font = getComputedStyle(field, "::placeholder").font;
    // The client width includes the padding: 200 with 12 on either side leaves 176, and a
    // placeholder is reported from more than 177 on.
    const room = field.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight);
    if (pen.measureText(field.placeholder).width > room + 1)
      see("ends in …", field.placeholder, field.getBoundingClientRect());
  }

  /** Which of two things lies over the other at that place, if both can be seen there. */
  const isMixed = (a: Element, b: Element, { x, y, width, height }: DOMRect) => {
    // Lists the elements at the middle of the overlap from the topmost down.
    const there = document.elementsFromPoint(x + width / 2, y + height / 2);
    const [upper, lower] = [there.indexOf(a), there.indexOf(b)].sort((one, other) => one - other) as [
      number,
      number,
    ];
    // A missing element has index -1 and sorts first, so this also asks whether both are there.
    // With indices 1 and 4, elements 0 to 3 are tested: if one of them has a ground that covers,
    // the lower text is properly hidden and nothing is mixed.
    return upper >= 0 && !there.slice(0, lower).some(covers);
  };
  // The inner loop depends on this order: once a text starts below the current one, so do all that
  // follow, and it can stop.
  lines.sort((a, b) => a.box.top - b.box.top);
  for (const [index, line] of lines.entries()) {
    for (const other of lines.slice(index + 1)) {
      if (other.box.top > line.box.bottom) break;
      const both = cross(line.box, other.box);
      const size = Number.parseFloat(styleOf(line.element).fontSize);
      // Neighbouring lines may overlap a little. At a font size of 16, less than 5.6 pixels in
      // height are let through.
      if (other.node === line.node || !isThere(both, 2) || both.height < size * 0.35) continue;
      if (isMixed(line.element, other.element, both))
        see("over another text", `${line.node.data} / ${other.node.data}`, both);
    }
  }

  for (const one of document.querySelectorAll(":not([inert], [inert] *)")) {
    const { overflowX, overflowY } = styleOf(one);
    // A box that scrolls sideways alone passes. The next condition reports those that scroll both
    // ways.
    if (one.scrollWidth <= one.clientWidth + 1 || !/auto|scroll/.test(overflowX)) continue;
    // Strips are meant to.
    if (one.scrollHeight > one.clientHeight + 1 && /auto|scroll/.test(overflowY) && isPainted(one))
      see("scrolls sideways", one.className, one.getBoundingClientRect());
  }
  if (document.documentElement.scrollWidth > innerWidth) see("scrolls sideways", "the window", pageBox);

  const controls =
    "button, a[href], input, textarea, select, [role=button], [role=option], [role=switch], [contenteditable=true]";
  /** A low window has no room for messages while a panel of the composer is open. */
  const isBehindPanel = (control: Element) => {
    // A control outside a message has no row, so the list of parents is empty and the answer is
    // no.
    const row = control.closest("[data-bubble-row]");
    return parents(row).some((one) => /auto|scroll/.test(styleOf(one).overflowY) && one.clientHeight < 60);
  };
  for (const control of document.querySelectorAll(controls)) {
    if (!isPainted(control) || isBehindPanel(control)) continue;
    const now = control.getBoundingClientRect();
    const atOnce = document.elementFromPoint(now.x + now.width / 2, now.y + now.height / 2);
    // The quick way out, which spares most scrolling: the middle of the control is hit and its
    // full width shows. Outside the window the hit is null, which `contains` answers with false,
    // so such a control goes on to be scrolled to.
    if (control.contains(atOnce) && shown(now, control).width >= now.width - 1) continue;
    // Has to be read before scrolling, both to find out what was moved and to put it back.
    const before = parents(control).map((one) => [one, one.scrollLeft, one.scrollTop] as const);
    // Moves boxes with hidden overflow as well, which a user can't scroll. It has to be instant,
    // as the boxes are measured right afterwards.
    control.scrollIntoView({ block: "center", inline: "center", behavior: "instant" });
    const box = control.getBoundingClientRect();
    // True if the control came into view only because a box that clips was moved, so that its user
    // would never get there.
    const isForced = before.some(([one, left, top]) => {
      const { overflowX, overflowY } = styleOf(one);
      const isFixed = (overflow: string) => /hidden|clip/.test(overflow);
      return (isFixed(overflowX) && one.scrollLeft !== left) || (isFixed(overflowY) && one.scrollTop !== top);
    });
    const left = shown(box, control);
    const middle = new DOMPoint(left.x + left.width / 2, left.y + left.height / 2);
    const top = document.elementsFromPoint(middle.x, middle.y)[0];
    const name = control.ariaLabel ?? control.textContent;
    if (isThere(box, 2)) {
      // A control 100 wide and 100 high must show 60 of its width but just 24 of its height. One
      // that is 20 high must show 12.
      if (isForced || left.width < box.width * 0.6 || left.height < Math.min(box.height * 0.6, 24))
        see("out of reach", name, box);
      else if (top && !control.contains(top) && !top.contains(control) && covers(top))
        see("covered", name, box);
    }
    // Without this the next controls would be judged in a page that the test has scrolled, and a
    // second look would find other boxes.
    for (const [one, scrollLeft, scrollTop] of before) {
      if (one.scrollLeft !== scrollLeft) one.scrollLeft = scrollLeft;
      if (one.scrollTop !== scrollTop) one.scrollTop = scrollTop;
    }
  }

  document.adoptedStyleSheets = document.adoptedStyleSheets.filter((one) => one !== sheet);
  return found;
}

/** Leaves of everything only what lies behind its texts, until it is called again. */
export function toggleTexts(): void {
  const sheets = document.adoptedStyleSheets;
  const last = sheets.at(-1);
  // The page itself holds the state: if the last sheet is the one added below, this call removes
  // it. No other sheet may be added between the two calls, or the texts would stay hidden.
  if (last?.cssRules[0]?.cssText.includes("text-fill-color")) {
    document.adoptedStyleSheets = sheets.slice(0, -1);
    return;
  }
  const sheet = new CSSStyleSheet();
  // Changes the fill and leaves `color` and the layout alone, so the picture of the ground fits
  // the boxes that are measured later.
  sheet.replaceSync(
    "*, ::placeholder { -webkit-text-fill-color: transparent !important; text-shadow: none !important; caret-color: transparent !important }",
  );
  document.adoptedStyleSheets = [...sheets, sheet];
}

/** What can hardly be told from its ground, of which there is a picture. What can't be used at the moment may be faint. */
export async function findFaint(ground: string): Promise<Sight[]> {
  const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${ground}`)).blob());
  const context = new OffscreenCanvas(picture.width, picture.height).getContext("2d", {
    willReadFrequently: true,
  })!;
  context.drawImage(picture, 0, 0);
  // Pixels of the picture for one CSS pixel: a picture 720 wide of a window 360 wide gives 2.
  const scale = picture.width / innerWidth;
  const pen = new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })!;
  const colors = new Map<string, readonly number[]>();
  const colorOf = (css: string) => {
    const known = colors.get(css);
    if (known) return known;
    // Without this a translucent colour would mix with the one painted before it.
    pen.clearRect(0, 0, 1, 1);
    pen.fillStyle = css;
    pen.fillRect(0, 0, 1, 1);
    // Painting a pixel and reading it back turns any notation of a colour into red, green, blue
    // and alpha from 0 to 255.
    const color = [...pen.getImageData(0, 0, 1, 1).data];
    colors.set(css, color);
    return color;
  };
  // The relative luminance of sRGB, from 0 for black to 1 for white. The alpha is left out, so
  // colours have to be blended beforehand.
  const luminance = (color: readonly number[]) => {
    const [red, green, blue] = color.map((channel) => {
      const value = channel / 255;
      return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
    }) as [number, number, number];
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  };
  const found: Sight[] = [];
  const look = (text: string, element: Element, style: CSSStyleDeclaration, box: DOMRect) => {
    // Opacities multiply on the way up: 0.5 within 0.5 leaves 0.25, which the alpha of the colour
    // itself then lowers further.
    let alpha = 1;
    for (let one: Element | null = element; one; one = one.parentElement)
      alpha *= Number(getComputedStyle(one).opacity);
    const [red, green, blue, own = 255] = colorOf(style.color);
    alpha *= own / 255;
    // Edges are rounded inwards, so that no pixel from beside the text is taken for its ground.
    const left = Math.max(0, Math.ceil(box.left * scale));
    const top = Math.max(0, Math.ceil(box.top * scale));
    const width = Math.min(picture.width, Math.floor(box.right * scale)) - left;
    const height = Math.min(picture.height, Math.floor(box.bottom * scale)) - top;
    if (width < 3 || height < 3) return;
    const { data } = context.getImageData(left, top, width, height);
    const contrasts: number[] = [];
    // Four bytes make a pixel, and one pixel in seven is enough.
    for (let at = 0; at < data.length; at += 4 * 7) {
      const below = [data[at]!, data[at + 1]!, data[at + 2]!];
      // What the eye gets: black with an alpha of 0.5 over a channel of 200 gives 100.
      const seen = [red!, green!, blue!].map((channel, i) => channel * alpha + below[i]! * (1 - alpha));
      const [low, high] = [luminance(below), luminance(seen)].sort((a, b) => a - b) as [number, number];
      contrasts.push((high + 0.05) / (low + 0.05));
    }
    contrasts.sort((a, b) => a - b);
    // Takes the value a fifth of the way up from the worst, so a few bad spots in a picture don't
    // decide: of 100 samples, the one at index 20.
    const contrast = contrasts[Math.floor(contrasts.length / 5)]!;
    // Below this the theme changes colours itself.
    if (contrast >= 3) return;
    found.push({
      what: `contrast of ${contrast.toFixed(1)}`,
      text: text.replace(/\s+/g, " ").trim().slice(0, 50),
      box: [Math.round(box.x), Math.round(box.y), Math.round(box.width), Math.round(box.height)],
    });
  };
  const isSeen = (element: Element, { x, y, width, height }: DOMRect) => {
    // Probes just inside two opposite corners. A corner outside the window or under something
    // unrelated rules the text out, as the picture shows another ground there.
    const ends = [
      document.elementFromPoint(x + 1, y + 1),
      document.elementFromPoint(x + width - 1, y + height - 1),
    ];
    return (
      element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
      !element.closest("[inert], svg, script, style, :disabled, [aria-disabled=true]") &&
      ends.every((top) => top && (element.contains(top) || top.contains(element)))
    );
  };
  /** Else the ground would be what lies beside the list from which a row is scrolled out. */
  const withoutCutOff = (line: DOMRect, element: Element) => {
    // Crosses the line with the clipping boxes around it. Sides that pass each other give a size
    // of 0, which `look` then refuses.
    let { left, top, right, bottom } = line;
    for (let one: Element | null = element; one && one !== document.body; one = one.parentElement) {
      if (getComputedStyle(one).overflowX === "visible") continue;
      const edges = one.getBoundingClientRect();
      left = Math.max(left, edges.left);
      top = Math.max(top, edges.top);
      right = Math.min(right, edges.right);
      bottom = Math.min(bottom, edges.bottom);
    }
    return new DOMRect(left, top, Math.max(0, right - left), Math.max(0, bottom - top));
  };
  const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
  const range = document.createRange();
  for (let node = texts.nextNode() as Text | null; node; node = texts.nextNode() as Text | null) {
    const element = node.parentElement!;
    if (!/[\p{L}\p{N}]/u.test(node.data)) continue;
    range.selectNodeContents(node);
    // The first line stands for the whole text.
    const line = range.getClientRects()[0];
    const box = line && withoutCutOff(line, element);
    if (box && isSeen(element, box)) look(node.data, element, getComputedStyle(element), box);
  }
  for (const field of document.querySelectorAll<HTMLInputElement>(
    "input:placeholder-shown, textarea:placeholder-shown",
  )) {
    const box = field.getBoundingClientRect();
    // The colour comes from the placeholder's own style, the opacity from the field and its
    // parents.
    if (field.placeholder && isSeen(field, box))
      look(field.placeholder, field, getComputedStyle(field, "::placeholder"), box);
  }
  return found;
}
