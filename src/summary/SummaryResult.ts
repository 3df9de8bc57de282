const mostBullets = 5;

/** Some services translate the words that they were told to begin with. */
const titleLine = /^(?:title|titel|titre|título|标题|標題|タイトル|제목)\s*[:：]\s*(.+)$/i;
const todoLine = /^(?:todo|action|zu tun|à faire|pendiente|待办|待辦|やること|할 일)\s*[:：]\s*(.+)$/i;
/** As a next step: that there is none. */
const nothing =
  /^(?:none|n\/a|keine?|nichts|aucune?|rien|ningun[oa]|nada|无|無|没有|沒有|(?:特に)?なし|없음)?[.。]?$/i;
const bulletLine = /^(?:[-*•]|\d+[.)、])\s*(.+)$/;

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
    let title = "";
    let todo = "";
    const bullets: string[] = [];
    for (const line of raw.split("\n").map((part) => part.trim())) {
      const titleMatch = titleLine.exec(line);
      const todoMatch = titleMatch ? null : todoLine.exec(line);
      if (titleMatch) title = titleMatch[1]!.trim();
      else if (todoMatch) todo = todoMatch[1]!.trim();
      else {
        const bullet = bulletLine.exec(line)?.[1]?.trim();
        if (bullet) bullets.push(bullet);
      }
    }
    return new SummaryResult({ title, todo, bullets: bullets.slice(0, mostBullets), raw });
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
