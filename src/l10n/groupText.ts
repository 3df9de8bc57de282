import type { TextKey } from "./texts/defineTexts.ts";

/** Texts that speak of a group, with those that say the same of a channel. */
const channelTexts = {
  chatInfoGroupApps: "chatInfoChannelContents",
  chatInfoGroupId: "topicChatChannelNumber",
  chatInfoGroupMembers: "topicChatChannelMembers",
  chatInfoGroupFiles: "topicPostContentFile",
  chatInfoGroupAlbum: "chatInfoAlbum",
  chatInfoGroupVideos: "sharedMediaVideos",
  chatInfoLeaveGroup: "topicChatLeaveChannel",
  chatInfoManageGroup: "chatInfoManageChannel",
  chatMembersRemoveMemberConfirmation: "chatMembersRemoveSubscriberConfirmation",
  chatMembersTitleWithCount: "createGroupMembersWithCount",
  chatRestrictedLeaveFailed: "chatRestrictedChannelLeaveFailed",
  chatRestrictedTelegramTosMessage: "chatRestrictedChannelMessage",
  chatYouWereRemovedFromGroup: "chatNoLongerInChannel",
  commonUiGroupOwner: "commonUiChannelOwner",
  dailySummaryHint: "dailySummaryChannelHint",
  groupManagementGroupName: "chatListChannelName",
  groupManagementLogNoPermission: "groupManagementChannelLogNoPermission",
  groupManagementLogTitle: "groupManagementChannelLogTitle",
  groupManagementNoEditInfoPermission: "groupManagementNoEditChannelPermission",
  qrCodeGroupTitle: "qrCodeChannelTitle",
  qrCodeNoGroupQrCode: "qrCodeNoChannelQrCode",
  qrCodeScanToJoinGroup: "qrCodeScanToJoinChannel",
} as const satisfies Partial<Record<TextKey, TextKey>>;

type GroupText = keyof typeof channelTexts;

/** The key of a text about a group or, if it is one, a channel. */
export function groupText<K extends GroupText>(key: K, isChannel: boolean): K | (typeof channelTexts)[K] {
  return isChannel ? channelTexts[key] : key;
}
