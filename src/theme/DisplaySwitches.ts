import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Preferences, PreferenceValue } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";

/** Each is stored under its own name. */
const defaults = {
  circularGroupAvatars: true,
  showChatFolderFilter: true,
  showChatListSearch: true,
  hideSidebarPhone: false,
  showMemberTags: false,
  showPremiumNameColors: true,
  showPremiumEmojiStatus: true,
  showChatPremiumNameColors: true,
  showChatPremiumEmojiStatus: true,
  showMessageMetaIndicators: true,
  openChatsAtLatest: false,
  enterToSend: true,
  groupImageMessages: true,
  showChannelsTab: false,
  showMomentsTab: true,
};

type DisplaySwitch = keyof typeof defaults;

/** The on/off settings of lists, chats and tabs. */
export class DisplaySwitches extends ChangeNotifier {
  private readonly switches = { ...defaults };

  constructor(protected readonly preferences: Preferences) {
    super();
    for (const name of Object.keys(defaults) as DisplaySwitch[])
      this.switches[name] = preferences.getBool(name) ?? defaults[name];
  }

  protected save(key: string, value: PreferenceValue): void {
    remember(this.preferences, key, value);
    this.notifyListeners();
  }

  private change(name: DisplaySwitch, value: boolean): void {
    this.switches[name] = value;
    this.save(name, value);
  }

  get circularGroupAvatars(): boolean {
    return this.switches.circularGroupAvatars;
  }

  set circularGroupAvatars(value: boolean) {
    this.change("circularGroupAvatars", value);
  }

  get showChatFolderFilter(): boolean {
    return this.switches.showChatFolderFilter;
  }

  set showChatFolderFilter(value: boolean) {
    this.change("showChatFolderFilter", value);
  }

  get showChatListSearch(): boolean {
    return this.switches.showChatListSearch;
  }

  set showChatListSearch(value: boolean) {
    this.change("showChatListSearch", value);
  }

  get hideSidebarPhone(): boolean {
    return this.switches.hideSidebarPhone;
  }

  set hideSidebarPhone(value: boolean) {
    this.change("hideSidebarPhone", value);
  }

  get showMemberTags(): boolean {
    return this.switches.showMemberTags;
  }

  set showMemberTags(value: boolean) {
    this.change("showMemberTags", value);
  }

  get showPremiumNameColors(): boolean {
    return this.switches.showPremiumNameColors;
  }

  set showPremiumNameColors(value: boolean) {
    this.change("showPremiumNameColors", value);
  }

  get showPremiumEmojiStatus(): boolean {
    return this.switches.showPremiumEmojiStatus;
  }

  set showPremiumEmojiStatus(value: boolean) {
    this.change("showPremiumEmojiStatus", value);
  }

  get showChatPremiumNameColors(): boolean {
    return this.switches.showChatPremiumNameColors;
  }

  set showChatPremiumNameColors(value: boolean) {
    this.change("showChatPremiumNameColors", value);
  }

  get showChatPremiumEmojiStatus(): boolean {
    return this.switches.showChatPremiumEmojiStatus;
  }

  set showChatPremiumEmojiStatus(value: boolean) {
    this.change("showChatPremiumEmojiStatus", value);
  }

  get showMessageMetaIndicators(): boolean {
    return this.switches.showMessageMetaIndicators;
  }

  set showMessageMetaIndicators(value: boolean) {
    this.change("showMessageMetaIndicators", value);
  }

  get openChatsAtLatest(): boolean {
    return this.switches.openChatsAtLatest;
  }

  set openChatsAtLatest(value: boolean) {
    this.change("openChatsAtLatest", value);
  }

  /** Else the Enter key begins a line. */
  get enterToSend(): boolean {
    return this.switches.enterToSend;
  }

  set enterToSend(value: boolean) {
    this.change("enterToSend", value);
  }

  get groupImageMessages(): boolean {
    return this.switches.groupImageMessages;
  }

  set groupImageMessages(value: boolean) {
    this.change("groupImageMessages", value);
  }

  get showChannelsTab(): boolean {
    return this.switches.showChannelsTab;
  }

  set showChannelsTab(value: boolean) {
    this.change("showChannelsTab", value);
  }

  get showMomentsTab(): boolean {
    return this.switches.showMomentsTab;
  }

  set showMomentsTab(value: boolean) {
    this.change("showMomentsTab", value);
  }
}
