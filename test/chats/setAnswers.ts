import type { Page } from "playwright-core";
import type { AnswerRules } from "../../simulator/AnswerRules.ts";
import type { Program } from "./programPage.tsx";

declare const program: Program;

/** From now on these requests are answered so. The program must have been opened with `answers`. */
export async function setAnswers(page: Page, rules: AnswerRules): Promise<void> {
  await page.evaluate((given) => void Object.assign(program.simulator.answers!, given), rules);
}
