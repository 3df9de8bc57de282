import { Telegram } from "../Telegram.ts";
import { Neighbours } from "../world/Neighbours.ts";
import { fullName, type Person } from "../world/Person.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

export type End = ReturnType<typeof endOf>;

/** Two people, each with a program and a line of their own, who know each other. */
export class TwoEnds {
  readonly ana = endOf({ id: 1001, firstName: "Ana", lastName: "Lima", phone: "351123456789" });
  readonly ben = endOf({ id: 1002, firstName: "Ben", lastName: "Bauer", phone: "49123456789" });
  readonly neighbours = new Neighbours(this.ana.account, this.ben.account);
}

function endOf(person: Person) {
  const telegram = new Telegram();
  const account = telegram.addAccount(person);
  const program = new TelegramProgram(telegram);
  return { telegram, account, program, user: program.user };
}

/** The messages of the open chat in the words that both sides share: who says what to what, and how others react. */
export async function conversationOf({ account, user }: End): Promise<string[]> {
  const own = fullName(account.people.get(account.me)!);
  const rows = await user.bubbles.evaluateAll((all) =>
    all.map((one) => ({
      label: one.getAttribute("aria-label") ?? "",
      answered: one.querySelector("button[data-aside] > span > :last-child")?.textContent,
      reactions: [...one.querySelectorAll("div[data-aside] button")].map((chip) => chip.textContent),
    })),
  );
  return rows.map(({ label, answered, reactions }) =>
    [
      label
        .replace(/^Me,/, `${own},`)
        .replace(/, \d+:\d+,/, ":")
        .replace(/: in reply to [^,]+,/, ":")
        .replace(/, (being |not )?(sent|read)$/, "")
        .replace(/(, \p{Extended_Pictographic}\S* \d+)+$/u, ""),
      ...(answered ? [`to "${answered}"`] : []),
      ...reactions,
    ].join(" "),
  );
}
