const mostBullets = 5;

/** Some services translate the words that they were told to begin with, or choose others. */
const titleWords =
  "title|headline|subject|titel|überschrift|titre|título|titular|标题|標題|主题|主題|タイトル|見出し|제목";
const todoWords =
  "to-?do|action|next (?:step|action)s?|zu tun|aufgabe|nächster schritt|à faire|prochaine étape|pendiente|tarea|por hacer|próximo paso|待办(?:事项)?|待辦(?:事項)?|下一步|やること|次のステップ|할 일|다음 단계";
/** The text may follow on a line of its own. */
const label = new RegExp(`^(?:(${titleWords})|${todoWords})\\s*[:：]\\s*(.*)$`, "i");
/** As a next step: that there is none. */
const nothing =
  /^(?:none|n\/a|keine?|nichts|aucune?|rien|ningun[oa]|nada|无|無|没有|沒有|(?:特に)?なし|없음)?[.。]?$/i;
/** Signs, or numbers in whatever dress. */
const bulletMark =
  /^(?:[-–—*•·‣▪●○■►➤→✓✔✅]|[(（]?[\d０-９]+(?:[)）、．:：]|\.(?!\d))|[①-⑳]|\d\ufe0f?\u20e3)(?!\d)\s*(?=\S)/u;
/** It leads to the points, and isn't their headline. */
const introduction = /[.。:：!！…]$/;

interface SummaryResultValues {
  readonly title?: string;
  readonly bullets?: readonly string[];
  readonly todo?: string;
  readonly raw?: string;
}

/** A chat's summary: a headline, a few points and what to do next. */
export class SummaryResult {
  readonly title: string;
  readonly bullets: readonly string[];
  readonly todo: string;
  /** The whole reply, which is all there is when it wasn't written as asked. */
  readonly raw: string;

  constructor({ title = "", bullets = [], todo = "", raw = "" }: SummaryResultValues) {
    this.title = title;
    this.bullets = bullets;
    this.todo = todo;
    this.raw = raw;
  }

  static parse(text: string): SummaryResult {
    const raw = text.trim();
    const found = { title: "", todo: "" };
    const bullets: string[] = [];
    /** What stands between the title and the next step, when no points do. */
    const sentences: string[] = [];
    let heading = "";
    let awaited: "title" | "todo" | undefined;
    for (const line of raw.split("\n").map((part) => part.trim())) {
      if (line === "") continue;
      const [, titleWord, words] = label.exec(line.replace(/^[-*•]\s+/, "")) ?? [];
      const mark = bulletMark.exec(line)?.[0] ?? "";
      const rest = withoutBrackets(words ?? line.slice(mark.length));
      const named = words === undefined ? awaited : titleWord ? "title" : "todo";
      awaited = rest === "" ? named : undefined;
      if (named) found[named] = rest;
      else if (mark) bullets.push(rest);
      else if (found.title) sentences.push(rest);
      else if (bullets.length === 0 && !introduction.test(line)) heading = rest;
    }
    return new SummaryResult({
      title: found.title || (bullets.length > 0 ? heading : ""),
      todo: found.todo,
      bullets: (bullets.length > 0 ? bullets : sentences).slice(0, mostBullets),
      raw,
    });
  }

  get hasTodo(): boolean {
    return !nothing.test(this.todo.trim());
  }

  /** As plain text, for copying and forwarding. */
  formatShareText(chatTitle: string, footer: string, rangeLabel: string): string {
    const chat = chatTitle.trim();
    const source = [chat, rangeLabel.trim()].filter((part) => part !== "").join(" · ");
    const points = this.bullets.map((bullet, index) => `${index + 1}. ${bullet}`);
    const lines = [
      this.title.trim() || chat || "Summary",
      ...(source ? [source] : []),
      "",
      ...(points.length > 0 ? points : [this.raw.trim()].filter((raw) => raw !== "")),
      ...(this.hasTodo ? ["", `→ ${this.todo}`] : []),
      ...(footer.trim() ? ["", footer.trim()] : []),
    ];
    return lines.join("\n").trimEnd();
  }
}

/** The form that a model is told has some. */
function withoutBrackets(text: string): string {
  return /^<(.+)>$/.exec(text)?.[1]?.trim() ?? text;
}
