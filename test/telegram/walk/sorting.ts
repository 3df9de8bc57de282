/*
 * Sorts chats in two ways: by pressing what Mia's page offers, and through `town.others` as if
 * from another device. `walk.open` and `walk.folderId` record where the page stands, and `hasList`
 * and `openListed` decide by them, so a step that moves the page has to update them too.
 * `chooseFolder` also checks the menu's counts before it presses anything, and throws if they
 * don't come right.
 */
import { accessHash } from "../world/tlPeople.ts";
import type { Action } from "./Action.ts";
import type { BusyTown } from "./BusyTown.ts";
import { archiveName, compareBadge, type Folder, isInFolder } from "./compareLists.ts";
import { nameOf } from "./Place.ts";
import { press } from "./press.ts";
import type { ReadingWalk } from "./ReadingWalk.ts";
import { readShownPage } from "./shownPage.ts";

/** By the words for it. */
const recipes: Record<string, (town: BusyTown) => Partial<Folder>> = {
  "unread groups": () => ({ groups: true, exclude_read: true }),
  "contacts that aren't muted": () => ({ contacts: true, exclude_muted: true }),
  "channels outside the archive": () => ({ broadcasts: true, exclude_archived: true }),
  "people and the forum": ({ forum: { id } }) => ({
    contacts: true,
    non_contacts: true,
    include_peers: [{ _: "inputPeerChannel", channel_id: id, access_hash: accessHash(id) }],
  }),
};

/** Chooses a folder, or all chats, in the menu. It has to count what is unread in each. */
async function chooseFolder(walk: ReadingWalk, title: string): Promise<void> {
  const { page } = walk.mia;
  const items = page.getByRole("menuitemradio");
  // Each try opens the menu anew, so a wrong one is closed with Escape first. Once the counts are
  // right the menu stays open, which the click after it needs.
  const found = await walk.settle(async () => {
    await page.getByRole("button", { name: "Chat folders" }).click();
    await items.first().waitFor();
    const wrong = compareFolders(walk, await items.allTextContents());
    if (wrong.length > 0) await page.keyboard.press("Escape");
    return wrong;
  });
  if (found.length > 0) throw new Error(found.join("\n"));
  await items.filter({ hasText: title }).click();
  // "All" is no entry of `walk.folders`, so choosing it leaves the id undefined, which stands for
  // no folder.
  walk.folderId = walk.folders.find((folder) => folder.title.text === title)?.id;
}

function compareFolders(
  { town: { account, chats }, folders }: ReadingWalk,
  items: readonly string[],
): string[] {
  // The menu is compared by position: all chats outside the archive come first, then the folders
  // in the order in which the walk has them.
  const lists = [{ title: "All", chats: chats.filter((chat) => !chat.folder) }];
  for (const folder of folders)
    lists.push({
      title: folder.title.text,
      chats: chats.filter((chat) => isInFolder(account, chat, folder)),
    });
  if (lists.length !== items.length) return [`The menu has ${items.join(", ")}`];
  return lists.flatMap(({ title, chats }, index) => {
    const item = items[index]!;
    // What follows the title is taken as the badge: "All3" leaves "3" to compare, and "All" leaves
    // an empty text.
    return item.startsWith(title)
      ? compareBadge(account, title, chats, item.slice(title.length))
      : [`${item} stands in the place of ${title}`];
  });
}

/** Opens a chat from where it is listed; false when the program can't know it yet. */
export async function openListed(walk: ReadingWalk, name: string): Promise<boolean> {
  const { mia, open } = walk;
  const row = mia.row(name);
  const isElsewhere = open === "moments" || (typeof open === "object" && open?.post);
  // A row can be missing because the tab shows a folder or the archive, or because the page is at
  // the moments or a post. Going to Messages starts from the full list in each case.
  if (isElsewhere || (await row.count()) === 0) {
    await mia.page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
    // The tab begins with all chats.
    walk.folderId = undefined;
    walk.open = null;
    await mia.page.getByRole("option").first().waitFor();
  }
  if ((await row.count()) === 0) {
    // The archive isn't opened while the line is down, so the caller learns that the chat can't be
    // reached now. Otherwise a chat that is missing from the main list is looked for there.
    if (walk.night) return false;
    await openArchive(walk);
  }
  await mia.open(name);
  return true;
}

async function openArchive(walk: ReadingWalk): Promise<undefined> {
  await walk.mia.open(archiveName);
  walk.open = "archive";
}

const hasList = ({ open }: ReadingWalk) => open !== "moments" && !(typeof open === "object" && open?.post);

/** How Mia sorts her chats, here and on another device. */
export const sorting: readonly Action[] = [
  {
    name: "opens the archive",
    when: (walk) =>
      hasList(walk) && !walk.folder && !walk.night && walk.town.chats.some(({ folder }) => folder),
    act: openArchive,
  },
  {
    name: "looks into a folder",
    often: 3,
    when: (walk) => hasList(walk) && !walk.night && walk.folders.length > 0,
    act: async (walk) => {
      const title = walk.pick(["All", ...walk.folders.map((folder) => folder.title.text)]);
      await chooseFolder(walk, title);
      return title;
    },
  },
  {
    name: "uses a chat's menu",
    often: 2,
    when: hasList,
    act: async ({ mia, pick, town, read }) => {
      const { chats } = await mia.page.evaluate(readShownPage);
      // The archive's own row is no chat, so it is left out before one is picked.
      const row = pick(chats.filter((one) => !one.startsWith(archiveName)));
      if (!row) return undefined;
      // A row's label begins with the chat's name, and the part before the first comma finds it
      // again.
      await mia.row(row.split(",")[0]!).click({ button: "right" });
      const item = mia.page.getByRole("menuitem", { name: /pin|as (un)?read/i }).nth(pick([0, 1]));
      const what = await press(item);
      // Only this choice changes what counts as read. The comma after the name keeps "Stranger 1"
      // from matching the row of "Stranger 12".
      if (what === "Mark as read")
        read.finish({ chat: town.chats.find((chat) => row.startsWith(`${nameOf(town.account, chat)},`))! });
      return `${what}: ${row}`;
    },
  },
  {
    name: "sorts the open chat",
    often: 2,
    // A topic is left out, as the switches belong to a whole chat.
    when: ({ here }) => here !== undefined && !here.thread,
    act: async ({ mia: { page }, pick }) => {
      await page.getByRole("button", { name: "Chat Info" }).click();
      const switches = page.getByRole("switch", { name: /^(Pin|Mute|Move)/ });
      await switches.first().waitFor();
      const what = await press(switches.nth(pick([0, 1, 2])));
      await page.getByRole("button", { name: "Back" }).last().click();
      return what;
    },
  },
  {
    name: "sorts a chat elsewhere",
    often: 3,
    act: (walk) => {
      const { others, account, chats } = walk.town;
      const chat = walk.pick(chats);
      // The other pinned chats of the same list, main or archive, are gathered because pinning
      // hands over the whole row of pins. A newly pinned chat goes in front, and an unpinned one
      // is simply not named.
      const pinned = chats.filter((one) => one.isPinned && one !== chat && one.folder === chat.folder);
      const ways = {
        muted: () => others.muteElsewhere(chat, !chat.mutedUntil),
        archived: () => others.archiveElsewhere(chat, !chat.folder),
        "marked as unread": () => others.markElsewhere(chat, !chat.isMarkedUnread),
        pinned: () => others.pinElsewhere(chat.folder, ...(chat.isPinned ? [] : [chat]), ...pinned),
      };
      // Each way turns the present state round, so the same one picked twice for a chat undoes
      // itself.
      const way = walk.pick(Object.keys(ways) as (keyof typeof ways)[]);
      ways[way]();
      return `${nameOf(account, chat)} is ${way}, or not any more`;
    },
  },
  {
    name: "arranges folders elsewhere",
    act: (walk) => {
      const { folders } = walk;
      const { others, account } = walk.town;
      // An existing folder is touched only if there are more than two, so removing one leaves at
      // least two. If it isn't removed, it keeps id and title and gets a new recipe.
      const old = folders.length > 2 ? walk.pick(folders) : undefined;
      if (old && walk.random() < 0.5) {
        others.arrangeFolderElsewhere(old.id);
        return `${old.title.text} is gone`;
      }
      const what = walk.pick(Object.keys(recipes));
      // A new folder's id lies between 2 and 251: the number 499 gives 2 + 249 = 251, and 500
      // gives 2 again.
      const id = old?.id ?? 2 + (account.nextNumber() % 250);
      const title = old?.title ?? { _: "textWithEntities", text: walk.newWords() };
      others.arrangeFolderElsewhere(id, { _: "dialogFilter", id, title, ...recipes[what]!(walk.town) });
      return `${title.text} has ${what}`;
    },
  },
];
