/*
 * Builds an account with two people, a small group and two channels, and fills the five chats with
 * numbered lines. All chats end up read on both sides, and their newest messages are 100 to 500
 * seconds old, so their order by date is fixed: Ana first, News last. A caller can hand in its own
 * Telegram to put the account there.
 */
import { Others } from "./Others.ts";
import { Telegram } from "./Telegram.ts";
import type { TelegramAccount } from "./TelegramAccount.ts";
import type { ServerChat } from "./world/ServerChat.ts";
import { now } from "./world/time.ts";

/** Somebody's account with a few chats, long and short. */
export interface SmallTown {
  readonly telegram: Telegram;
  readonly account: TelegramAccount;
  readonly others: Others;
  readonly ana: ServerChat;
  readonly bob: ServerChat;
  readonly group: ServerChat;
  readonly club: ServerChat;
  readonly news: ServerChat;
}

const miaId = 1000;
const anaId = 1001;
const bobId = 1002;

export function smallTown(telegram = new Telegram()): SmallTown {
  const account = telegram.addAccount({ id: miaId, firstName: "Mia", phone: "49123456789" });
  const ana = account.addPerson({ id: anaId, firstName: "Ana", lastName: "Lima", isContact: true });
  const bob = account.addPerson({ id: bobId, firstName: "Bob", lastName: "Bauer", isContact: true });
  const members = [account.me, anaId, bobId];
  const group = account.openChat("group", 501, { title: "Small group" }, members);
  const club = account.openChat("channel", 601, { title: "Big club", isMegagroup: true });
  const news = account.openChat("channel", 602, { title: "News" });

  const fill = (chat: ServerChat, count: number, writers: number[], newestAge: number) => {
    for (let number = 1; number <= count; number++) {
      // Messages are added from the oldest on, a minute apart. With Bob, number 300 is 200 seconds
      // old and number 1 is 200 + 299 * 60 = 18140 seconds old.
      const date = now() - newestAge - (count - number) * 60;
      account.addMessage(chat, writers[number % writers.length]!, `${chat.info.title || "Line"} ${number}`, {
        date,
      });
    }
    // Needs at least one message, so a count of 0 would fail here.
    chat.readInbox = chat.newest!.id;
    chat.readOutbox = chat.newest!.id;
  };
  fill(ana, 5, [anaId], 100);
  fill(bob, 300, [bobId, account.me], 200);
  fill(group, 40, [anaId, bobId], 300);
  fill(club, 200, [anaId, bobId], 400);
  fill(news, 60, [-news.id], 500);
  return { telegram, account, others: new Others(account), ana, bob, group, club, news };
}
