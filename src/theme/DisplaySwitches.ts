import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Preferences, PreferenceValue } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";

/** What each is without the user. It is stored under its own name. */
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
  /** Else the Enter key begins a line. */
  enterToSend: true,
  groupImageMessages: true,
  showChannelsTab: false,
  showMomentsTab: true,
};

type Switches = Record<keyof typeof defaults, boolean>;

/** The constructor makes a property of each switch. */
const WithSwitches = ChangeNotifier as new () => ChangeNotifier & Switches;

/** The on/off settings of lists, chats and tabs. */
export class DisplaySwitches extends WithSwitches {
  constructor(protected readonly preferences: Preferences) {
    super();
    for (const name of Object.keys(defaults) as (keyof Switches)[]) {
      let isOn = preferences.getBool(name) ?? defaults[name];
      Object.defineProperty(this, name, {
        get: () => isOn,
        set: (value: boolean) => {
          isOn = value;
          this.save(name, value);
        },
      });
    }
  }

  protected save(key: string, value: PreferenceValue): void {
    remember(this.preferences, key, value);
    this.notifyListeners();
  }
}
