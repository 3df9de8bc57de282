import { expect, it, vi } from "vitest";
import { groupTitle } from "../../src/administration/management/groupNames.ts";
import { groupPermissions } from "../../src/administration/management/groupPermissions.ts";
import { joiningRules } from "../../src/administration/management/joiningRules.ts";
import { ChatFolderMembership } from "../../src/chatInfo/folders/ChatFolderMembership.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { ownProfile } from "../../src/profile/edit/ownProfile.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import type { Written } from "../telegram/scheme/Tl.ts";
import { Administration } from "../telegram/world/Administration.ts";
import type { ServerChat } from "../telegram/world/ServerChat.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { withTown } from "./withLibrary.ts";

const ana = 1001;

const folderWith = (
  name: string,
  ...chats: ServerChat[]
): Extract<Written<"DialogFilter">, { _: "dialogFilter" }> => ({
  _: "dialogFilter",
  id: 2,
  title: { _: "textWithEntities", text: name, entities: [] },
  pinned_peers: [],
  include_peers: chats.map(({ id }) => ({ _: "inputPeerChannel", channel_id: id, access_hash: 1 })),
  exclude_peers: [],
});

describeLibrary("what the user chooses without a line", () => {
  it.each(["was cut", "is dead, which nobody has noticed"])("leaves alone what others change: it %s", (how) =>
    withTown(async (library, { account: telegram, others, news, club, telegram: { line } }) => {
      const { me } = telegram;
      const choir = telegram.openChat("channel", 603, { title: "Choir", isMegagroup: true }, [me, ana]);
      telegram.addMessage(choir, ana, "Hello");
      others.arrangeFolderElsewhere(2, folderWith("Town", news));
      // It looks after its connections then.
      const value = { "@type": "optionValueBoolean", value: true } as const;
      await library.query({ "@type": "setOption", name: "online", value });
      const account = openLibraryAccount(library);
      const { td, chats, people } = account;
      await chats.loadAll("main", () => true);
      await expect.poll(() => [chats.filters.length, people.me?.name]).toEqual([2, "Mia"]);
      const permissions = groupPermissions(td, choir.chatId);
      const title = groupTitle(td, choir.chatId);
      const { bio } = ownProfile(account);
      const membership = ChatFolderMembership.of(account, choir.chatId);
      await Promise.all([permissions, title, bio, membership].map((each) => each.load()));
      const addToast = vi.spyOn(appOverlay, "addToast").mockReset();

      const isCut = how === "was cut";
      const outage = isCut ? line.breakDown() : undefined;
      if (isCut) await expect.poll(() => td.connection).not.toBe("connectionStateReady");
      else line.goSilent();
      permissions.choose({ can_send_polls: false });
      title.choose({ text: "Chorus" });
      bio.choose({ text: "Sings" });
      const isInFolder = membership.setMember(2, true);
      others.manage(choir, ana, (administrator) => [
        ...administrator.restrictAll({ send_photos: true }),
        ...administrator.rename("Singers"),
      ]);
      others.arrangeFolderElsewhere(2, folderWith("Village", news, club));
      outage?.end();

      await isInFolder;
      await vi.waitFor(() => {
        expect([permissions, title, bio].filter(({ isWaiting }) => isWaiting)).toEqual([]);
      }, 30_000);
      expect(choir.info).toMatchObject({
        title: "Singers",
        restrictions: { send_polls: true, send_photos: true },
      });
      expect(telegram.people.get(me)!.about).toBe("Sings");
      // TDLib answers before it tells Telegram.
      const includes = ({ length }: readonly unknown[]) => length === 3;
      const folder = { title: { text: "Village" }, include_peers: expect.toSatisfy(includes) };
      await expect.poll(() => telegram.folders).toMatchObject([folder]);
      expect(addToast.mock.calls).toEqual([[expect.stringContaining("changed elsewhere")]]);
      expect(title.refused).toBe("Chorus");
    }),
  );
});

describeLibrary("a folder of unread chats", () => {
  const withChoir = (
    isRead: boolean,
    test: (given: {
      membership: ChatFolderMembership;
      isListed: () => Promise<boolean>;
      write: () => void;
      read: () => void;
    }) => Promise<void>,
  ) =>
    withTown(async (library, { account: telegram, others }) => {
      const choir = telegram.openChat("channel", 603, { title: "Choir", isMegagroup: true }, [
        telegram.me,
        ana,
      ]);
      const hello = telegram.addMessage(choir, ana, "Hello");
      if (isRead) choir.readInbox = hello.id;
      others.arrangeFolderElsewhere(2, { ...folderWith("New"), groups: true, exclude_read: true });
      const account = openLibraryAccount(library);
      await account.chats.loadAll("main", () => true);
      await expect.poll(() => account.chats.filters.length).toBe(2);
      const membership = ChatFolderMembership.of(account, choir.chatId);
      await membership.load();
      const isListed = async () => {
        const { chat_lists } = await library.query({ "@type": "getChat", chat_id: choir.chatId });
        return chat_lists.some((list) => list["@type"] === "chatListFolder");
      };
      expect(await isListed()).toBe(!isRead);
      await test({
        membership,
        isListed,
        write: () => others.say(choir, ana, "Who sings on Friday?"),
        read: () => others.readElsewhere(choir, hello),
      });
    });

  it("takes in a chat by itself that was put in and taken out again while it was read", () =>
    withChoir(true, async ({ membership, isListed, write }) => {
      await membership.setMember(2, true);
      await expect.poll(isListed).toBe(true);
      await membership.setMember(2, false);
      await expect.poll(isListed).toBe(false);
      write();
      await expect.poll(isListed).toBe(true);
    }));

  it("lets go a chat once it is read that was taken out and put back", () =>
    withChoir(false, async ({ membership, isListed, read }) => {
      await membership.setMember(2, false);
      await expect.poll(isListed).toBe(false);
      await membership.setMember(2, true);
      await expect.poll(isListed).toBe(true);
      expect(membership.folders.map(({ hasChat }) => hasChat)).toEqual([true]);
      read();
      await expect.poll(isListed).toBe(false);
    }));
});

describeLibrary("a folder", () => {
  it("has all chats that were put there without a line", () =>
    withTown(async (library, { account: telegram, others, news, telegram: { line }, ...more }) => {
      others.arrangeFolderElsewhere(2, folderWith("Town", news));
      const account = openLibraryAccount(library);
      await account.chats.loadAll("main", () => true);
      await expect.poll(() => account.chats.filters.length).toBe(2);
      const outage = line.breakDown();
      await expect.poll(() => account.td.connection).not.toBe("connectionStateReady");
      const putting = [more.ana, more.bob, more.group, more.club].map(({ chatId }) =>
        ChatFolderMembership.of(account, chatId).setMember(2, true),
      );
      outage.end();
      await Promise.all(putting);
      const includes = ({ length }: readonly unknown[]) => length === 5;
      await expect
        .poll(() => telegram.folders)
        .toMatchObject([{ include_peers: expect.toSatisfy(includes) }]);
    }));
});

describeLibrary("a folder with a single chat", () => {
  it("is the last one there once the other is to leave without a line, but not if a third one comes", () =>
    withTown(async (library, { account: telegram, others, news, club, group, telegram: { line } }) => {
      others.arrangeFolderElsewhere(2, folderWith("Town", news, club));
      const account = openLibraryAccount(library);
      await account.chats.loadAll("main", () => true);
      await expect.poll(() => account.chats.filters.length).toBe(2);
      const membership = ChatFolderMembership.of(account, news.chatId);
      await membership.load();
      const outage = line.breakDown();
      await expect.poll(() => account.td.connection).not.toBe("connectionStateReady");
      expect(membership.isOnlyChatOf(2)).toBe(false);
      const leaving = ChatFolderMembership.of(account, club.chatId).setMember(2, false);
      expect(membership.isOnlyChatOf(2)).toBe(true);
      const coming = ChatFolderMembership.of(account, group.chatId).setMember(2, true);
      expect(membership.isOnlyChatOf(2)).toBe(false);
      const goingToo = membership.setMember(2, false);
      outage.end();
      await Promise.all([leaving, coming, goingToo]);
      await expect.poll(() => telegram.folders).toMatchObject([{ include_peers: [{ _: "inputPeerChat" }] }]);
    }));

  it("goes with it", () =>
    withTown(async (library, { account: telegram, others, news }) => {
      others.arrangeFolderElsewhere(2, folderWith("Town", news));
      const account = openLibraryAccount(library);
      await account.chats.loadAll("main", () => true);
      await expect.poll(() => account.chats.filters.length).toBe(2);
      const membership = ChatFolderMembership.of(account, news.chatId);
      await membership.load();
      expect(membership.isOnlyChatOf(2)).toBe(true);
      await membership.setMember(2, false);
      await expect.poll(() => [telegram.folders, membership.folders]).toEqual([[], []]);
    }));
});

describeLibrary("the approval of new members", () => {
  it("can be switched off where it is on", () =>
    withTown(async (library, { account: telegram, club }) => {
      club.info.asksFirst = true;
      telegram.tell(...new Administration(telegram, club, ana).promote(telegram.me));
      const { td, people } = openLibraryAccount(library);
      const status = () => people.group(club.chatId)?.status["@type"];
      await expect.poll(status).toBe("chatMemberStatusAdministrator");
      const rules = joiningRules(td, club.id);
      await rules.load();
      expect(rules.shown?.join_by_request).toBe(true);
      rules.choose({ join_by_request: false });
      await expect.poll(() => club.info.asksFirst).toBe(false);
    }));
});
