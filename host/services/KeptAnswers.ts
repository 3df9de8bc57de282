import type { HttpResponse } from "../../protocol/HostServices.ts";

const keptMs = 10 * 60_000;

/** Answers that cost money: who asks for one again, because their page was gone before it came, doesn't pay again. */
export class KeptAnswers {
  private readonly answers = new Map<string, Promise<HttpResponse>>();

  /** Asks when there is no answer under this name. Refusals and failures aren't kept. */
  async get(name: string, ask: () => Promise<HttpResponse>): Promise<HttpResponse> {
    const known = this.answers.get(name);
    if (known) return known;
    const answer = ask();
    this.answers.set(name, answer);
    const status = await answer.then((response) => response.status).catch(() => 0);
    if (status < 200 || status > 299) this.answers.delete(name);
    else setTimeout(() => this.answers.delete(name), keptMs).unref();
    return answer;
  }
}
