import type { chatPermissions } from "../../../protocol/generated/td.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";

type Permission = Exclude<keyof chatPermissions, "@type">;

/** The permissions that can be changed here, in their order. Telegram has more, which stay as they are. */
export const memberPermissions: readonly (readonly [Permission, TextKey])[] = [
  ["can_send_basic_messages", "groupManagementPermissionSendMessages"],
  ["can_send_photos", "groupManagementPermissionSendPhotos"],
  ["can_send_videos", "groupManagementPermissionSendVideos"],
  ["can_send_documents", "groupManagementPermissionSendFiles"],
  ["can_send_voice_notes", "groupManagementPermissionSendVoice"],
  ["can_send_video_notes", "groupManagementPermissionSendVideoMessages"],
  ["can_send_audios", "groupManagementPermissionSendMusic"],
  ["can_send_polls", "groupManagementPermissionSendPolls"],
  ["can_send_other_messages", "groupManagementPermissionSendStickersAndGifs"],
  ["can_add_link_previews", "groupManagementPermissionLinkPreviews"],
  ["can_invite_users", "addMembersInviteMembersTitle"],
  ["can_pin_messages", "groupManagementPermissionPinMessages"],
  ["can_change_info", "groupManagementPermissionEditGroupInfo"],
  ["can_create_topics", "groupManagementPermissionCreateTopics"],
];
