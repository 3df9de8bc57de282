import type * as td from "../../../protocol/generated/td.ts";
import type { ChatKind } from "../../records/ChatKind.ts";

type Scope = td.NotificationSettingsScope["@type"];

/** Which chats make no noise: each says so itself, or leaves it to the setting for all chats of its kind. */
export class MuteRules {
  private readonly mutedScopes = new Set<Scope>();

  apply({ scope, notification_settings }: td.updateScopeNotificationSettings): void {
    if (notification_settings.mute_for > 0) this.mutedScopes.add(scope["@type"]);
    else this.mutedScopes.delete(scope["@type"]);
  }

  isMuted(kind: ChatKind, own: td.chatNotificationSettings | undefined): boolean {
    if (own?.use_default_mute_for) return this.mutedScopes.has(scopeOf(kind));
    return (own?.mute_for ?? 0) > 0;
  }
}

function scopeOf(kind: ChatKind): Scope {
  if (kind === "channel") return "notificationSettingsScopeChannelChats";
  return kind === "group" ? "notificationSettingsScopeGroupChats" : "notificationSettingsScopePrivateChats";
}
