import type * as td from "../../../protocol/generated/td.ts";
import type { ChatKind } from "../../records/ChatKind.ts";
import { NotificationSound } from "../../records/NotificationSound.ts";

type Scope = td.NotificationSettingsScope["@type"];

/** How a message is told of. */
export interface Notice {
  readonly showsPreview: boolean;
  /** A `NotificationSound`, or one of those that the user keeps at Telegram. */
  readonly soundId: string;
}

/** What each chat makes of a new message: it says so itself, or leaves it to the settings for all chats of its kind. */
export class NotificationRules {
  private readonly scopes = new Map<Scope, td.scopeNotificationSettings>();

  apply({ scope, notification_settings }: td.updateScopeNotificationSettings): void {
    this.scopes.set(scope["@type"], notification_settings);
  }

  isMuted(kind: ChatKind, own: td.chatNotificationSettings | undefined): boolean {
    return own?.use_default_mute_for ? (this.isKindMuted(kind) ?? false) : (own?.mute_for ?? 0) > 0;
  }

  /** What holds for all chats of its kind that say nothing themselves; undefined until TDLib has told. */
  isKindMuted(kind: ChatKind): boolean | undefined {
    const scope = this.scopes.get(scopeOf(kind));
    return scope && scope.mute_for > 0;
  }

  noticeOf(kind: ChatKind, own: td.chatNotificationSettings | undefined): Notice {
    const scope = this.scopes.get(scopeOf(kind));
    return {
      showsPreview: (own?.use_default_show_preview ? scope : own)?.show_preview ?? true,
      soundId: (own?.use_default_sound ? scope : own)?.sound_id ?? NotificationSound.usual,
    };
  }
}

function scopeOf(kind: ChatKind): Scope {
  if (kind === "channel") return "notificationSettingsScopeChannelChats";
  return kind === "group" ? "notificationSettingsScopeGroupChats" : "notificationSettingsScopePrivateChats";
}
