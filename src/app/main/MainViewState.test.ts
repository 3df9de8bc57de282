import { beforeEach, describe, expect, it, vi } from "vitest";
import { DrawerController } from "../../components/DrawerController.ts";
import { ChatDeepLinkController } from "../../navigation/ChatDeepLinkController.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { type ChatTarget, pageRef } from "../../navigation/Pages.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { AppLockController } from "../../settings/protection/AppLockController.ts";
import { LogicalScreen } from "../../theme/root/LogicalScreen.ts";
import { ThemeController } from "../../theme/ThemeController.ts";
import { BadgeCount } from "../badge/BadgeCount.ts";
import { UnreadBadgeModel } from "../badge/UnreadBadgeModel.ts";
import { MainViewState } from "./MainViewState.ts";

const phone = { width: 360, height: 800 };
const tablet = { width: 1280, height: 800 };
const chat = { chatId: 7, title: "Seven" };

/**
 * Shared by the tests, as are the drawer and appNavigator. Only the moments tab is reset between
 * them, so a test that opens the drawer has to end with it closed.
 */
const theme = new ThemeController(new SnapshotPreferences());
const drawer = new DrawerController();
const unread = new UnreadBadgeModel({
  activeSlot: 0,
  changes: { listen: () => ({ dispose: () => {} }) },
  unreadCountsForActiveSlot: () => ({ chatCount: 0, messageCount: 0 }),
});
const appLock = new AppLockController(new SnapshotPreferences());
/**
 * New for each test: views of earlier tests stay connected, and one of them could consume the
 * pending chat of a shared controller first.
 */
let chatDeepLinks: ChatDeepLinkController;
/**
 * Outlives a single view, so that a second open() finds what the first one kept.
 */
let kept: ChatTarget | null;

/**
 * A test that turns the screen passes its own and changes it later; size is then ignored. On
 * return, a pending or remembered chat is already open.
 */
function open(size = phone, screen = new LogicalScreen(size)): MainViewState {
  const state = new MainViewState({
    theme,
    drawer,
    badge: new BadgeCount(unread, theme, appLock),
    chatDeepLinks,
    screen,
    openChats: {
      addListener: () => ({ dispose: () => {} }),
      // Gives back the very same object, which followScreen takes to mean that the chat has not
      // changed.
      present: (target) => target,
      // Does not ask how the page was loaded, so every open() counts as a reload.
      recall: () => kept,
      keep: (target) => {
        kept = target;
      },
    },
  });
  state.connect();
  return state;
}

/**
 * Looks among the visible tabs only; for a hidden one the result is undefined in spite of the
 * assertion.
 */
const tabOf = (state: MainViewState, id: number) => state.visibleTabs.find((tab) => tab.id === id)!;
/**
 * The first entry is the root, which has no page, and is left out.
 */
const pagesOver = (state: MainViewState, id: number) =>
  state
    .stackOf(id)
    .entries.slice(1)
    .map((entry) => entry.page?.name);

beforeEach(() => {
  chatDeepLinks = new ChatDeepLinkController();
  kept = null;
  theme.showMomentsTab = true;
});

describe("on a phone", () => {
  it("keeps each tab's pages until the tab is tapped again or hidden", () => {
    const state = open();
    void state.stackOf(3).push("search", {});
    state.select(tabOf(state, 3));
    state.select(tabOf(state, 0));
    expect(pagesOver(state, 3)).toEqual(["search"]);
    // Tab 0 was selected in between, so this tap only switches back and pops nothing.
    state.select(tabOf(state, 3));
    // Hides tab 3 while it is selected: its stack is emptied, and the last tab that remains, 2,
    // takes over.
    theme.showMomentsTab = false;
    expect([state.selectedTab.id, pagesOver(state, 3)]).toEqual([2, []]);
    void state.stackOf(2).push("search", {});
    // Tab 2 is selected already, so this counts as the second tap and returns to the root.
    state.select(tabOf(state, 2));
    expect(pagesOver(state, 2)).toEqual([]);
  });

  it("closes with Back what was opened last, and leaves the tabs alone", () => {
    const state = open();
    void state.stackOf(0).push("chat", chat);
    drawer.open();
    // Elements are evaluated from left to right, so back() has run before the drawer and the pages
    // are read.
    expect([state.back(), drawer.isOpen, pagesOver(state, 0)]).toEqual([true, false, ["chat"]]);
    expect([state.back(), pagesOver(state, 0)]).toEqual([true, []]);
    expect(state.back()).toBe(false);
  });
});

describe("on a tablet", () => {
  it("shows the drawer's pages beside the list, with nothing to go back to", () => {
    const state = open(tablet);
    drawer.open();
    state.openFromDrawer(pageRef("chat", chat));
    expect([state.selection, drawer.isOpen]).toEqual([chat, false]);
    state.openFromDrawer(pageRef("readLaterInbox", {}));
    const shown = state.detailOf(0).top.page;
    expect([state.selection, shown]).toEqual([null, pageRef("readLaterInbox", { showsBack: false })]);
  });

  it("goes back from a page to the chat under it, and from there to the empty pane", () => {
    const state = open(tablet);
    state.openChatBeside(chat);
    state.openMessagesPage(pageRef("archivedChats", {}));
    state.openMessagesPage(pageRef("search", {}));
    // Each messages page first pops to the root, so the search replaces the archived chats: the
    // root and one page make two.
    expect(state.detailOf(0).entries).toHaveLength(2);
    expect([state.back(), state.selection]).toEqual([true, chat]);
    // With no page left in the detail navigator, back() clears the selection instead.
    expect([state.back(), state.selection]).toEqual([true, null]);
    expect(state.back()).toBe(false);
  });

  it("has the chat open that lies topmost, as after writing to a member of the one below", () => {
    const state = open(tablet);
    state.openChatBeside(chat);
    // Pushed past openChatBeside, so the selection is still chat 7. openChat prefers the last chat
    // page in the navigator and falls back to the selection once that is popped.
    void state.detailOf(0).push("chat", { chatId: 77, title: "Ana" });
    expect(state.openChat?.chatId).toBe(77);
    state.back();
    expect(state.openChat).toEqual(chat);
  });

  it("shows the drawer's pages beside the chat list", () => {
    const state = open(tablet);
    state.select(tabOf(state, 2));
    state.openChatBeside(chat);
    drawer.open();
    // Tab 2 is selected here, so the page has to bring the chat list back as well as replace the
    // chat.
    state.openFromDrawer(pageRef("accountBackup", {}));
    expect([state.selectedTab.id, state.selection, drawer.isOpen]).toEqual([0, null, false]);
    expect(state.detailOf(0).top.page?.name).toBe("accountBackup");
  });
});

it("keeps the open chat when the screen is turned, with what lies below and over it", async () => {
  const screen = new LogicalScreen(phone);
  const state = open(phone, screen);
  void state.stackOf(0).push("search", {});
  void state.stackOf(0).push("chat", chat);
  // The promise is held on to, to show that moving a page between navigators does not settle it.
  const info = state.stackOf(0).push("chatInfo", chat);
  const page = state.stackOf(0).top;
  // The chat becomes the selection, the page over it moves to the detail navigator, and the search
  // below it stays in the stack.
  screen.size = tablet;
  expect([state.selection, pagesOver(state, 0)]).toEqual([chat, ["search"]]);
  // The same entry, not a copy with the same page: whoever waits for its result still gets it.
  expect(state.detailOf(0).top).toBe(page);
  screen.size = phone;
  expect([state.selection, pagesOver(state, 0)]).toEqual([null, ["search", "chat", "chatInfo"]]);
  state.stackOf(0).pop(true);
  expect(await info).toBe(true);
  // Closes the chat, which leaves only the search. Turning the screen again then finds no chat to
  // select.
  state.back();
  screen.size = tablet;
  expect(state.selection).toBeNull();
});

it.each([
  ["phone", phone],
  ["tablet", tablet],
])("closes a chat that is deleted, and nothing else, on a %s", (_, size) => {
  const state = open(size);
  const stack = size === tablet ? state.detailOf(0) : state.stackOf(0);
  chatDeepLinks.openChat(chat);
  void stack.push("chatInfo", chat);
  void stack.push("createGroup", {});
  // Covers both layouts: the chat is the selection on a tablet and a page in the stack on a phone.
  const shown = () => [state.selection, stack.entries.slice(1).map(({ page }) => page!.name)];
  const before = shown();
  state.closeDeleted(8);
  expect(shown()).toEqual(before);
  state.closeDeleted(chat.chatId);
  // The chat info goes too, because its input names chat 7; the input of createGroup has no
  // chatId.
  expect(shown()).toEqual([null, ["createGroup"]]);
});

it("keeps a page that no chat lies under when the screen is turned", () => {
  const screen = new LogicalScreen(phone);
  const state = open(phone, screen);
  void state.stackOf(0).push("createGroup", {});
  const page = state.stackOf(0).top;
  screen.size = tablet;
  expect([state.detailOf(0).top, pagesOver(state, 0)]).toEqual([page, []]);
  screen.size = phone;
  expect([state.stackOf(0).top, state.detailOf(0).canPop]).toEqual([page, false]);
});

it("keeps what is open in the other tabs when the screen is turned", () => {
  const screen = new LogicalScreen(phone);
  const state = open(phone, screen);
  const inputs = (id: number, side: "detailOf" | "stackOf") =>
    state[side](id)
      .entries.slice(1)
      .map(({ page }) => [page!.name, (page!.input as { showsBack?: boolean }).showsBack]);
  const post = { chatId: 7, messageId: 1 };
  void state.stackOf(2).push("profile", { userId: 5, name: "Five" });
  void state.stackOf(3).push("channelMoments", { title: "tabFriendMoments" });
  void state.stackOf(3).push("channelPost", post);
  screen.size = tablet;
  expect(inputs(2, "detailOf")).toEqual([["profile", false]]);
  // The channel moments always stand beside tab 3 on a tablet, so their page is closed rather than
  // moved. The post covers them and keeps its way back, while the profile in tab 2 covers nothing.
  expect(inputs(3, "detailOf")).toEqual([["channelPost", true]]);
  expect([pagesOver(state, 2), pagesOver(state, 3)]).toEqual([[], []]);
  screen.size = phone;
  expect(inputs(2, "stackOf")).toEqual([["profile", true]]);
  expect(inputs(3, "stackOf")).toEqual([
    ["channelMoments", true],
    ["channelPost", true],
  ]);
  expect([state.detailOf(2).canPop, state.detailOf(3).canPop]).toEqual([false, false]);
});

describe("a chat that is opened from outside", () => {
  it("waits for a main view, and only the latest is opened", () => {
    chatDeepLinks.openChat({ chatId: 1, title: "One" });
    // No view is connected yet, so this replaces the first chat as the pending one.
    chatDeepLinks.openChat({ ...chat, messageId: 70 });
    const state = open();
    expect(state.stackOf(0).entries.map((entry) => entry.page?.input)).toEqual([
      undefined,
      { ...chat, messageId: 70 },
    ]);
  });

  it.each([phone, tablet])("comes to the front on a screen of $width x $height", (size) => {
    const state = open(size);
    state.select(tabOf(state, 2));
    state.openMessagesPage(pageRef("search", {}));
    void state.stackOf(0).push("search", {});
    // Lies in the navigator over the whole app, so it would cover the chat if it were not closed.
    void appNavigator.push("legalDocument", { document: "terms" });
    const redrawn = vi.fn();
    // Added after the setup, so it hears only what the deep link causes.
    state.addListener(redrawn);
    chatDeepLinks.openChat(chat);
    expect([state.selectedTab.id, appNavigator.canPop]).toEqual([0, false]);
    expect(redrawn).toHaveBeenCalled();
    if (size === phone) expect(pagesOver(state, 0)).toEqual(["chat"]);
    else expect([state.selection, state.detailOf(0).canPop]).toEqual([chat, false]);
  });
});

it.each([
  ["phone", phone],
  ["tablet", tablet],
])("a page that is loaded anew shows the same chat on a %s, until it is closed", (_, size) => {
  chatDeepLinks.openChat(chat);
  // Consumes the pending chat and keeps it. The next view finds nothing pending and has to recall
  // it.
  open(size);
  const next = open(size);
  expect(size === tablet ? next.selection : next.stackOf(0).top.page?.input).toMatchObject(chat);
  // Closing the chat notifies the view, which then keeps null, so the last view starts with the
  // list.
  next.back();
  const last = open(size);
  expect([last.selection, last.stackOf(0).canPop]).toEqual([null, false]);
});
