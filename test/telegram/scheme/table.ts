// Made by takeScheme.mjs: what the small Telegram speaks of the language between TDLib and Telegram's servers.
// Each line has the number, the type and the fields.

export const constructors = {
  "account.authorizations":
    "4bff8ea0 account.Authorizations authorization_ttl_days:int authorizations:Vector<Authorization>",
  "account.password":
    "957b50fb account.Password flags:# has_recovery:flags.0?true has_secure_values:flags.1?true has_password:flags.2?true current_algo:flags.2?PasswordKdfAlgo srp_B:flags.2?bytes srp_id:flags.2?long hint:flags.3?string email_unconfirmed_pattern:flags.4?string new_algo:PasswordKdfAlgo new_secure_algo:SecurePasswordKdfAlgo secure_random:bytes pending_reset_date:flags.5?int login_email_pattern:flags.6?string",
  "account.privacyRules":
    "50a04e45 account.PrivacyRules rules:Vector<PrivacyRule> chats:Vector<Chat> users:Vector<User>",
  attachMenuBots: "3c4301c0 AttachMenuBots hash:long bots:Vector<AttachMenuBot> users:Vector<User>",
  "auth.loggedOut": "c3a2835f auth.LoggedOut flags:# future_auth_token:flags.0?bytes",
  authorization:
    "ad01d61d Authorization flags:# current:flags.0?true official_app:flags.1?true password_pending:flags.2?true encrypted_requests_disabled:flags.3?true call_requests_disabled:flags.4?true unconfirmed:flags.5?true hash:long device_model:string platform:string system_version:string api_id:int app_name:string app_version:string date_created:int date_active:int ip:string country:string region:string",
  autoDownloadSettings:
    "baa57628 AutoDownloadSettings flags:# disabled:flags.0?true video_preload_large:flags.1?true audio_preload_next:flags.2?true phonecalls_less_data:flags.3?true stories_preload:flags.4?true photo_size_max:int video_size_max:long file_size_max:long video_upload_maxbitrate:int small_queue_active_operations_max:int large_queue_active_operations_max:int",
  availableReaction:
    "c077ec01 AvailableReaction flags:# inactive:flags.0?true premium:flags.2?true reaction:string title:string static_icon:Document appear_animation:Document select_animation:Document activate_animation:Document effect_animation:Document around_animation:flags.1?Document center_icon:flags.1?Document",
  baseThemeArctic: "5b11125a BaseTheme",
  baseThemeClassic: "c3a12462 BaseTheme",
  baseThemeDay: "fbd81688 BaseTheme",
  baseThemeNight: "b7b31ea8 BaseTheme",
  baseThemeTinted: "6d5f77ee BaseTheme",
  birthday: "6c8e1e06 Birthday flags:# day:int month:int year:flags.0?int",
  boolFalse: "bc799737 Bool",
  boolTrue: "997275b5 Bool",
  botApp:
    "95fcd1d6 BotApp flags:# id:long access_hash:long short_name:string title:string description:string photo:Photo document:flags.0?Document hash:long",
  botCommand: "c27ac8c7 BotCommand command:string description:string",
  botInfo:
    "4d8a0299 BotInfo flags:# has_preview_medias:flags.6?true user_id:flags.0?long description:flags.1?string description_photo:flags.4?Photo description_document:flags.5?Document commands:flags.2?Vector<BotCommand> menu_button:flags.3?BotMenuButton privacy_policy_url:flags.7?string app_settings:flags.8?BotAppSettings verifier_settings:flags.9?BotVerifierSettings",
  botMenuButton: "c7b57ce6 BotMenuButton text:string url:string",
  botMenuButtonDefault: "7533a588 BotMenuButton",
  channel:
    "1c32b11c Chat flags:# creator:flags.0?true left:flags.2?true broadcast:flags.5?true verified:flags.7?true megagroup:flags.8?true restricted:flags.9?true signatures:flags.11?true min:flags.12?true scam:flags.19?true has_link:flags.20?true has_geo:flags.21?true slowmode_enabled:flags.22?true call_active:flags.23?true call_not_empty:flags.24?true fake:flags.25?true gigagroup:flags.26?true noforwards:flags.27?true join_to_send:flags.28?true join_request:flags.29?true forum:flags.30?true flags2:# stories_hidden:flags2.1?true stories_hidden_min:flags2.2?true stories_unavailable:flags2.3?true signature_profiles:flags2.12?true autotranslation:flags2.15?true broadcast_messages_allowed:flags2.16?true monoforum:flags2.17?true forum_tabs:flags2.19?true id:long access_hash:flags.13?long title:string username:flags.6?string photo:ChatPhoto date:int restriction_reason:flags.9?Vector<RestrictionReason> admin_rights:flags.14?ChatAdminRights banned_rights:flags.15?ChatBannedRights default_banned_rights:flags.18?ChatBannedRights participants_count:flags.17?int usernames:flags2.0?Vector<Username> stories_max_id:flags2.4?RecentStory color:flags2.7?PeerColor profile_color:flags2.8?PeerColor emoji_status:flags2.9?EmojiStatus level:flags2.10?int subscription_until_date:flags2.11?int bot_verification_icon:flags2.13?long send_paid_messages_stars:flags2.14?long linked_monoforum_id:flags2.18?long",
  channelAdminLogEvent:
    "1fad68cd ChannelAdminLogEvent id:long date:int user_id:long action:ChannelAdminLogEventAction",
  channelAdminLogEventActionChangeAbout:
    "55188a2e ChannelAdminLogEventAction prev_value:string new_value:string",
  channelAdminLogEventActionChangeHistoryTTL:
    "6e941a38 ChannelAdminLogEventAction prev_value:int new_value:int",
  channelAdminLogEventActionChangePhoto:
    "434bd2af ChannelAdminLogEventAction prev_photo:Photo new_photo:Photo",
  channelAdminLogEventActionChangeTitle:
    "e6dfb825 ChannelAdminLogEventAction prev_value:string new_value:string",
  channelAdminLogEventActionChangeUsername:
    "6a4afc38 ChannelAdminLogEventAction prev_value:string new_value:string",
  channelAdminLogEventActionDefaultBannedRights:
    "2df5fc0a ChannelAdminLogEventAction prev_banned_rights:ChatBannedRights new_banned_rights:ChatBannedRights",
  channelAdminLogEventActionParticipantInvite:
    "e31c34d8 ChannelAdminLogEventAction participant:ChannelParticipant",
  channelAdminLogEventActionParticipantJoin: "183040d3 ChannelAdminLogEventAction",
  channelAdminLogEventActionParticipantLeave: "f89777f2 ChannelAdminLogEventAction",
  channelAdminLogEventActionParticipantToggleAdmin:
    "d5676710 ChannelAdminLogEventAction prev_participant:ChannelParticipant new_participant:ChannelParticipant",
  channelAdminLogEventActionParticipantToggleBan:
    "e6d83d7e ChannelAdminLogEventAction prev_participant:ChannelParticipant new_participant:ChannelParticipant",
  channelAdminLogEventActionToggleForum: "02cc6383 ChannelAdminLogEventAction new_value:Bool",
  channelAdminLogEventActionToggleNoForwards: "cb2ac766 ChannelAdminLogEventAction new_value:Bool",
  channelAdminLogEventActionTogglePreHistoryHidden: "5f5c95f1 ChannelAdminLogEventAction new_value:Bool",
  channelAdminLogEventActionToggleSignatures: "26ae0971 ChannelAdminLogEventAction new_value:Bool",
  channelAdminLogEventActionToggleSlowMode:
    "53909779 ChannelAdminLogEventAction prev_value:int new_value:int",
  channelAdminLogEventsFilter:
    "ea107ae4 ChannelAdminLogEventsFilter flags:# join:flags.0?true leave:flags.1?true invite:flags.2?true ban:flags.3?true unban:flags.4?true kick:flags.5?true unkick:flags.6?true promote:flags.7?true demote:flags.8?true info:flags.9?true settings:flags.10?true pinned:flags.11?true edit:flags.12?true delete:flags.13?true group_call:flags.14?true invites:flags.15?true send:flags.16?true forums:flags.17?true sub_extend:flags.18?true edit_rank:flags.19?true",
  channelForbidden:
    "17d493d5 Chat flags:# broadcast:flags.5?true megagroup:flags.8?true monoforum:flags.10?true id:long access_hash:long title:string until_date:flags.16?int",
  channelFull:
    "a04e8d3a ChatFull flags:# can_view_participants:flags.3?true can_set_username:flags.6?true can_set_stickers:flags.7?true hidden_prehistory:flags.10?true can_set_location:flags.16?true has_scheduled:flags.19?true can_view_stats:flags.20?true blocked:flags.22?true flags2:# can_delete_channel:flags2.0?true antispam:flags2.1?true participants_hidden:flags2.2?true translations_disabled:flags2.3?true stories_pinned_available:flags2.5?true view_forum_as_messages:flags2.6?true restricted_sponsored:flags2.11?true can_view_revenue:flags2.12?true paid_media_allowed:flags2.14?true can_view_stars_revenue:flags2.15?true paid_reactions_available:flags2.16?true stargifts_available:flags2.19?true paid_messages_available:flags2.20?true id:long about:string participants_count:flags.0?int admins_count:flags.1?int kicked_count:flags.2?int banned_count:flags.2?int online_count:flags.13?int read_inbox_max_id:int read_outbox_max_id:int unread_count:int chat_photo:Photo notify_settings:PeerNotifySettings exported_invite:flags.23?ExportedChatInvite bot_info:Vector<BotInfo> migrated_from_chat_id:flags.4?long migrated_from_max_id:flags.4?int pinned_msg_id:flags.5?int stickerset:flags.8?StickerSet available_min_id:flags.9?int folder_id:flags.11?int linked_chat_id:flags.14?long location:flags.15?ChannelLocation slowmode_seconds:flags.17?int slowmode_next_send_date:flags.18?int stats_dc:flags.12?int pts:int call:flags.21?InputGroupCall ttl_period:flags.24?int pending_suggestions:flags.25?Vector<string> groupcall_default_join_as:flags.26?Peer theme_emoticon:flags.27?string requests_pending:flags.28?int recent_requesters:flags.28?Vector<long> default_send_as:flags.29?Peer available_reactions:flags.30?ChatReactions reactions_limit:flags2.13?int stories:flags2.4?PeerStories wallpaper:flags2.7?WallPaper boosts_applied:flags2.8?int boosts_unrestrict:flags2.9?int emojiset:flags2.10?StickerSet bot_verification:flags2.17?BotVerification stargifts_count:flags2.18?int send_paid_messages_stars:flags2.21?long main_tab:flags2.22?ProfileTab guard_bot_id:flags2.23?long",
  channelMessagesFilter:
    "cd77d957 ChannelMessagesFilter flags:# exclude_new_messages:flags.1?true ranges:Vector<MessageRange>",
  channelMessagesFilterEmpty: "94d42ee7 ChannelMessagesFilter",
  channelParticipant:
    "1bd54456 ChannelParticipant flags:# user_id:long date:int subscription_until_date:flags.0?int rank:flags.2?string",
  channelParticipantAdmin:
    "34c3bb53 ChannelParticipant flags:# can_edit:flags.0?true self:flags.1?true user_id:long inviter_id:flags.1?long promoted_by:long date:int admin_rights:ChatAdminRights rank:flags.2?string",
  channelParticipantBanned:
    "d5f0ad91 ChannelParticipant flags:# left:flags.0?true peer:Peer kicked_by:long date:int banned_rights:ChatBannedRights rank:flags.2?string",
  channelParticipantCreator:
    "2fe601d3 ChannelParticipant flags:# user_id:long admin_rights:ChatAdminRights rank:flags.0?string",
  channelParticipantLeft: "1b03f006 ChannelParticipant peer:Peer",
  channelParticipantSelf:
    "a9478a1a ChannelParticipant flags:# via_request:flags.0?true user_id:long inviter_id:long date:int subscription_until_date:flags.1?int rank:flags.2?string",
  channelParticipantsAdmins: "b4608969 ChannelParticipantsFilter",
  channelParticipantsBanned: "1427a5e1 ChannelParticipantsFilter q:string",
  channelParticipantsBots: "b0d1865b ChannelParticipantsFilter",
  channelParticipantsContacts: "bb6ae88d ChannelParticipantsFilter q:string",
  channelParticipantsKicked: "a3b54985 ChannelParticipantsFilter q:string",
  channelParticipantsMentions:
    "e04b5ceb ChannelParticipantsFilter flags:# q:flags.0?string top_msg_id:flags.1?int",
  channelParticipantsRecent: "de3f3c79 ChannelParticipantsFilter",
  channelParticipantsSearch: "0656ac4b ChannelParticipantsFilter q:string",
  "channels.adminLogResults":
    "ed8af74d channels.AdminLogResults events:Vector<ChannelAdminLogEvent> chats:Vector<Chat> users:Vector<User>",
  "channels.channelParticipant":
    "dfb80317 channels.ChannelParticipant participant:ChannelParticipant chats:Vector<Chat> users:Vector<User>",
  "channels.channelParticipants":
    "9ab0feaf channels.ChannelParticipants count:int participants:Vector<ChannelParticipant> chats:Vector<Chat> users:Vector<User>",
  "channels.sendAsPeers":
    "f496b0c6 channels.SendAsPeers peers:Vector<SendAsPeer> chats:Vector<Chat> users:Vector<User>",
  chat: "41cbf256 Chat flags:# creator:flags.0?true left:flags.2?true deactivated:flags.5?true call_active:flags.23?true call_not_empty:flags.24?true noforwards:flags.25?true id:long title:string photo:ChatPhoto participants_count:int date:int version:int migrated_to:flags.6?InputChannel admin_rights:flags.14?ChatAdminRights default_banned_rights:flags.18?ChatBannedRights",
  chatAdminRights:
    "5fb224d5 ChatAdminRights flags:# change_info:flags.0?true post_messages:flags.1?true edit_messages:flags.2?true delete_messages:flags.3?true ban_users:flags.4?true invite_users:flags.5?true pin_messages:flags.7?true add_admins:flags.9?true anonymous:flags.10?true manage_call:flags.11?true other:flags.12?true manage_topics:flags.13?true post_stories:flags.14?true edit_stories:flags.15?true delete_stories:flags.16?true manage_direct_messages:flags.17?true manage_ranks:flags.18?true",
  chatBannedRights:
    "9f120418 ChatBannedRights flags:# view_messages:flags.0?true send_messages:flags.1?true send_media:flags.2?true send_stickers:flags.3?true send_gifs:flags.4?true send_games:flags.5?true send_inline:flags.6?true embed_links:flags.7?true send_polls:flags.8?true change_info:flags.10?true invite_users:flags.15?true pin_messages:flags.17?true manage_topics:flags.18?true send_photos:flags.19?true send_videos:flags.20?true send_roundvideos:flags.21?true send_audios:flags.22?true send_voices:flags.23?true send_docs:flags.24?true send_plain:flags.25?true edit_rank:flags.26?true send_reactions:flags.27?true until_date:int",
  chatEmpty: "29562865 Chat id:long",
  chatForbidden: "6592a1a7 Chat id:long title:string",
  chatFull:
    "2633421b ChatFull flags:# can_set_username:flags.7?true has_scheduled:flags.8?true translations_disabled:flags.19?true id:long about:string participants:ChatParticipants chat_photo:flags.2?Photo notify_settings:PeerNotifySettings exported_invite:flags.13?ExportedChatInvite bot_info:flags.3?Vector<BotInfo> pinned_msg_id:flags.6?int folder_id:flags.11?int call:flags.12?InputGroupCall ttl_period:flags.14?int groupcall_default_join_as:flags.15?Peer theme_emoticon:flags.16?string requests_pending:flags.17?int recent_requesters:flags.17?Vector<long> available_reactions:flags.18?ChatReactions reactions_limit:flags.20?int",
  chatInvite:
    "5c9d3702 ChatInvite flags:# channel:flags.0?true broadcast:flags.1?true public:flags.2?true megagroup:flags.3?true request_needed:flags.6?true verified:flags.7?true scam:flags.8?true fake:flags.9?true can_refulfill_subscription:flags.11?true title:string about:flags.5?string photo:Photo participants_count:int participants:flags.4?Vector<User> color:int subscription_pricing:flags.10?StarsSubscriptionPricing subscription_form_id:flags.12?long bot_verification:flags.13?BotVerification",
  chatInviteAlready: "5a686d7c ChatInvite chat:Chat",
  chatInviteExported:
    "a22cbd96 ExportedChatInvite flags:# revoked:flags.0?true permanent:flags.5?true request_needed:flags.6?true link:string admin_id:long date:int start_date:flags.4?int expire_date:flags.1?int usage_limit:flags.2?int usage:flags.3?int requested:flags.7?int subscription_expired:flags.10?int title:flags.8?string subscription_pricing:flags.9?StarsSubscriptionPricing",
  chatParticipant:
    "38e79fde ChatParticipant flags:# user_id:long inviter_id:long date:int rank:flags.0?string",
  chatParticipantAdmin:
    "0360d5d2 ChatParticipant flags:# user_id:long inviter_id:long date:int rank:flags.0?string",
  chatParticipantCreator: "e1f867b8 ChatParticipant flags:# user_id:long rank:flags.0?string",
  chatParticipants: "3cbc93f8 ChatParticipants chat_id:long participants:Vector<ChatParticipant> version:int",
  chatPhoto:
    "1c6e1c11 ChatPhoto flags:# has_video:flags.0?true photo_id:long stripped_thumb:flags.1?bytes dc_id:int",
  chatPhotoEmpty: "37c1011c ChatPhoto",
  chatReactionsAll: "52928bca ChatReactions flags:# allow_custom:flags.0?true",
  config:
    "cc1a241e Config flags:# default_p2p_contacts:flags.3?true preload_featured_stickers:flags.4?true revoke_pm_inbox:flags.6?true blocked_mode:flags.8?true force_try_ipv6:flags.14?true date:int expires:int test_mode:Bool this_dc:int dc_options:Vector<DcOption> dc_txt_domain_name:string chat_size_max:int megagroup_size_max:int forwarded_count_max:int online_update_period_ms:int offline_blur_timeout_ms:int offline_idle_timeout_ms:int online_cloud_timeout_ms:int notify_cloud_delay_ms:int notify_default_delay_ms:int push_chat_period_ms:int push_chat_limit:int edit_time_limit:int revoke_time_limit:int revoke_pm_time_limit:int rating_e_decay:int stickers_recent_limit:int channels_read_media_period:int tmp_sessions:flags.0?int call_receive_timeout_ms:int call_ring_timeout_ms:int call_connect_timeout_ms:int call_packet_timeout_ms:int me_url_prefix:string autoupdate_url_prefix:flags.7?string gif_search_username:flags.9?string venue_search_username:flags.10?string img_search_username:flags.11?string static_maps_provider:flags.12?string caption_length_max:int message_length_max:int webfile_dc_id:int suggested_lang_code:flags.2?string lang_pack_version:flags.2?int base_lang_pack_version:flags.2?int reactions_default:flags.15?Reaction autologin_token:flags.16?string",
  contact: "145ade0b Contact user_id:long mutual:Bool",
  contactStatus: "16d9703b ContactStatus user_id:long status:UserStatus",
  "contacts.blockedSlice":
    "e1664194 contacts.Blocked count:int blocked:Vector<PeerBlocked> chats:Vector<Chat> users:Vector<User>",
  "contacts.contactBirthdays":
    "114ff30d contacts.ContactBirthdays contacts:Vector<ContactBirthday> users:Vector<User>",
  "contacts.contacts":
    "eae87e42 contacts.Contacts contacts:Vector<Contact> saved_count:int users:Vector<User>",
  "contacts.found":
    "b3134d9d contacts.Found my_results:Vector<Peer> results:Vector<Peer> chats:Vector<Chat> users:Vector<User>",
  "contacts.importedContacts":
    "77d01c3b contacts.ImportedContacts imported:Vector<ImportedContact> popular_invites:Vector<PopularContact> retry_contacts:Vector<long> users:Vector<User>",
  "contacts.resolvedPeer": "7f077ad9 contacts.ResolvedPeer peer:Peer chats:Vector<Chat> users:Vector<User>",
  "contacts.topPeersDisabled": "b52c939d contacts.TopPeers",
  dataJSON: "7d748d04 DataJSON data:string",
  dcOption:
    "18b7a10d DcOption flags:# ipv6:flags.0?true media_only:flags.1?true tcpo_only:flags.2?true cdn:flags.3?true static:flags.4?true this_port_only:flags.5?true id:int ip_address:string port:int secret:flags.10?bytes",
  defaultHistoryTTL: "43b46b20 DefaultHistoryTTL period:int",
  dialog:
    "fc89f7f3 Dialog flags:# pinned:flags.2?true unread_mark:flags.3?true view_forum_as_messages:flags.6?true peer:Peer top_message:int read_inbox_max_id:int read_outbox_max_id:int unread_count:int unread_mentions_count:int unread_reactions_count:int unread_poll_votes_count:int notify_settings:PeerNotifySettings pts:flags.0?int draft:flags.1?DraftMessage folder_id:flags.4?int ttl_period:flags.5?int",
  dialogFilter:
    "aa472651 DialogFilter flags:# contacts:flags.0?true non_contacts:flags.1?true groups:flags.2?true broadcasts:flags.3?true bots:flags.4?true exclude_muted:flags.11?true exclude_read:flags.12?true exclude_archived:flags.13?true title_noanimate:flags.28?true id:int title:TextWithEntities emoticon:flags.25?string color:flags.27?int pinned_peers:Vector<InputPeer> include_peers:Vector<InputPeer> exclude_peers:Vector<InputPeer>",
  dialogFilterChatlist:
    "96537bd7 DialogFilter flags:# has_my_invites:flags.26?true title_noanimate:flags.28?true id:int title:TextWithEntities emoticon:flags.25?string color:flags.27?int pinned_peers:Vector<InputPeer> include_peers:Vector<InputPeer>",
  dialogFilterDefault: "363293ae DialogFilter",
  dialogPeer: "e56dbf05 DialogPeer peer:Peer",
  document:
    "8fd4c4d8 Document flags:# id:long access_hash:long file_reference:bytes date:int mime_type:string size:long thumbs:flags.0?Vector<PhotoSize> video_thumbs:flags.1?Vector<VideoSize> dc_id:int attributes:Vector<DocumentAttribute>",
  documentAttributeAnimated: "11b58939 DocumentAttribute",
  documentAttributeAudio:
    "9852f9c6 DocumentAttribute flags:# voice:flags.10?true duration:int title:flags.0?string performer:flags.1?string waveform:flags.2?bytes",
  documentAttributeCustomEmoji:
    "fd149899 DocumentAttribute flags:# free:flags.0?true text_color:flags.1?true alt:string stickerset:InputStickerSet",
  documentAttributeFilename: "15590068 DocumentAttribute file_name:string",
  documentAttributeHasStickers: "9801d2f7 DocumentAttribute",
  documentAttributeImageSize: "6c37c15c DocumentAttribute w:int h:int",
  documentAttributeSticker:
    "6319d612 DocumentAttribute flags:# mask:flags.1?true alt:string stickerset:InputStickerSet mask_coords:flags.0?MaskCoords",
  documentAttributeVideo:
    "43c57c48 DocumentAttribute flags:# round_message:flags.0?true supports_streaming:flags.1?true nosound:flags.3?true duration:double w:int h:int preload_prefix_size:flags.2?int video_start_ts:flags.4?double video_codec:flags.5?string",
  documentEmpty: "36f8c871 Document id:long",
  draftMessage:
    "60fe3294 DraftMessage flags:# no_webpage:flags.1?true invert_media:flags.6?true reply_to:flags.4?InputReplyTo message:string entities:flags.3?Vector<MessageEntity> media:flags.5?InputMedia date:int effect:flags.7?long suggested_post:flags.8?SuggestedPost rich_message:flags.9?RichMessage",
  draftMessageEmpty: "1b0c841a DraftMessage flags:# date:flags.0?int",
  emojiStatus: "e7ff068a EmojiStatus flags:# document_id:long until:flags.0?int",
  emojiStatusCollectible:
    "7184603b EmojiStatus flags:# collectible_id:long document_id:long title:string slug:string pattern_document_id:long center_color:int edge_color:int pattern_color:int text_color:int until:flags.0?int",
  emojiStatusEmpty: "2de11aae EmojiStatus",
  encryptedChat:
    "61f0d4c7 EncryptedChat id:int access_hash:long date:int admin_id:long participant_id:long g_a_or_b:bytes key_fingerprint:long",
  encryptedChatDiscarded: "1e1c7c45 EncryptedChat flags:# history_deleted:flags.0?true id:int",
  encryptedChatRequested:
    "48f1d94c EncryptedChat flags:# folder_id:flags.0?int id:int access_hash:long date:int admin_id:long participant_id:long g_a:bytes",
  encryptedChatWaiting:
    "66b25953 EncryptedChat id:int access_hash:long date:int admin_id:long participant_id:long",
  encryptedFile: "a8008cd8 EncryptedFile id:long access_hash:long size:long dc_id:int key_fingerprint:int",
  encryptedFileEmpty: "c21f497e EncryptedFile",
  encryptedMessage:
    "ed18c118 EncryptedMessage random_id:long chat_id:int date:int bytes:bytes file:EncryptedFile",
  encryptedMessageService: "23734b06 EncryptedMessage random_id:long chat_id:int date:int bytes:bytes",
  error: "c4b9f9bb Error code:int text:string",
  exportedContactToken: "41bf109b ExportedContactToken url:string expires:int",
  exportedMessageLink: "5dab1af4 ExportedMessageLink link:string html:string",
  fileHash: "f39b035c FileHash offset:long limit:int hash:bytes",
  folderPeer: "e9baa668 FolderPeer peer:Peer folder_id:int",
  forumTopic:
    "fcdad815 ForumTopic flags:# my:flags.1?true closed:flags.2?true pinned:flags.3?true short:flags.5?true hidden:flags.6?true title_missing:flags.7?true id:int date:int peer:Peer title:string icon_color:int icon_emoji_id:flags.0?long top_message:int read_inbox_max_id:int read_outbox_max_id:int unread_count:int unread_mentions_count:int unread_reactions_count:int unread_poll_votes_count:int from_id:Peer notify_settings:PeerNotifySettings draft:flags.4?DraftMessage",
  forumTopicDeleted: "023f109b ForumTopic id:int",
  game: "bdf9653b Game flags:# id:long access_hash:long short_name:string title:string description:string photo:Photo document:flags.0?Document",
  geoPoint: "b2a2f663 GeoPoint flags:# long:double lat:double access_hash:long accuracy_radius:flags.0?int",
  geoPointAddress:
    "de4c5d93 GeoPointAddress flags:# country_iso2:string state:flags.0?string city:flags.1?string street:flags.2?string",
  geoPointEmpty: "1117dd5f GeoPoint",
  "help.appConfig": "dd18782e help.AppConfig hash:int config:JSONValue",
  "help.deepLinkInfoEmpty": "66afa166 help.DeepLinkInfo",
  "help.peerColorOption":
    "adec6ebe help.PeerColorOption flags:# hidden:flags.0?true color_id:int colors:flags.1?help.PeerColorSet dark_colors:flags.2?help.PeerColorSet channel_min_level:flags.3?int group_min_level:flags.4?int",
  "help.peerColorProfileSet":
    "767d61eb help.PeerColorSet palette_colors:Vector<int> bg_colors:Vector<int> story_colors:Vector<int>",
  "help.peerColors": "00f8ed08 help.PeerColors hash:int colors:Vector<help.PeerColorOption>",
  "help.promoDataEmpty": "98f6ac75 help.PromoData expires:int",
  "help.termsOfServiceUpdateEmpty": "e3309f7f help.TermsOfServiceUpdate expires:int",
  importedContact: "c13e3c50 ImportedContact user_id:long client_id:long",
  inlineQueryPeerTypeBotPM: "0e3b2d0c InlineQueryPeerType",
  inlineQueryPeerTypeBroadcast: "6334ee9a InlineQueryPeerType",
  inlineQueryPeerTypeChat: "d766c50a InlineQueryPeerType",
  inlineQueryPeerTypeMegagroup: "5ec4be43 InlineQueryPeerType",
  inlineQueryPeerTypePM: "833c0fac InlineQueryPeerType",
  inlineQueryPeerTypeSameBotPM: "3081ed9d InlineQueryPeerType",
  inputBotAppID: "a920bd7a InputBotApp id:long access_hash:long",
  inputBotAppShortName: "908c0407 InputBotApp bot_id:InputUser short_name:string",
  inputChannel: "f35aec28 InputChannel channel_id:long access_hash:long",
  inputChannelEmpty: "ee8c1e86 InputChannel",
  inputChannelFromMessage: "5b934f9d InputChannel peer:InputPeer msg_id:int channel_id:long",
  inputChatPhoto: "8953ad37 InputChatPhoto id:InputPhoto",
  inputChatPhotoEmpty: "1ca48f57 InputChatPhoto",
  inputChatUploadedPhoto:
    "bdcdaec0 InputChatPhoto flags:# file:flags.0?InputFile video:flags.1?InputFile video_start_ts:flags.2?double video_emoji_markup:flags.3?VideoSize",
  inputCheckPasswordEmpty: "9880f658 InputCheckPasswordSRP",
  inputCheckPasswordSRP: "d27ff082 InputCheckPasswordSRP srp_id:long A:bytes M1:bytes",
  inputClientProxy: "75588b3f InputClientProxy address:string port:int",
  inputDialogPeer: "fcaafeb7 InputDialogPeer peer:InputPeer",
  inputDialogPeerFolder: "64600527 InputDialogPeer folder_id:int",
  inputDocument: "1abfb575 InputDocument id:long access_hash:long file_reference:bytes",
  inputDocumentEmpty: "72f0eaae InputDocument",
  inputDocumentFileLocation:
    "bad07584 InputFileLocation id:long access_hash:long file_reference:bytes thumb_size:string",
  inputEmojiStatusCollectible: "07141dbf EmojiStatus flags:# collectible_id:long until:flags.0?int",
  inputEncryptedChat: "f141b5e1 InputEncryptedChat chat_id:int access_hash:long",
  inputEncryptedFile: "5a17b5e5 InputEncryptedFile id:long access_hash:long",
  inputEncryptedFileBigUploaded: "2dc173c8 InputEncryptedFile id:long parts:int key_fingerprint:int",
  inputEncryptedFileEmpty: "1837c364 InputEncryptedFile",
  inputEncryptedFileLocation: "f5235d55 InputFileLocation id:long access_hash:long",
  inputEncryptedFileUploaded:
    "64bd0306 InputEncryptedFile id:long parts:int md5_checksum:string key_fingerprint:int",
  inputFile: "f52ff27f InputFile id:long parts:int name:string md5_checksum:string",
  inputFileBig: "fa4f0bb5 InputFile id:long parts:int name:string",
  inputFileLocation:
    "dfdaabe1 InputFileLocation volume_id:long local_id:int secret:long file_reference:bytes",
  inputFileStoryDocument: "62dc8b48 InputFile id:InputDocument",
  inputFolderPeer: "fbd2c296 InputFolderPeer peer:InputPeer folder_id:int",
  inputGameID: "032c3e77 InputGame id:long access_hash:long",
  inputGameShortName: "c331e80a InputGame bot_id:InputUser short_name:string",
  inputGeoPoint: "48222faf InputGeoPoint flags:# lat:double long:double accuracy_radius:flags.0?int",
  inputGeoPointEmpty: "e4c123d6 InputGeoPoint",
  inputGroupCall: "d8aa840f InputGroupCall id:long access_hash:long",
  inputGroupCallInviteMessage: "8c10603f InputGroupCall msg_id:int",
  inputGroupCallSlug: "fe06823f InputGroupCall slug:string",
  inputGroupCallStream:
    "0598a92a InputFileLocation flags:# call:InputGroupCall time_ms:long scale:int video_channel:flags.0?int video_quality:flags.0?int",
  inputKeyboardButtonRequestPeer:
    "02b78156 KeyboardButton flags:# name_requested:flags.0?true username_requested:flags.1?true photo_requested:flags.2?true style:flags.10?KeyboardButtonStyle text:string button_id:int peer_type:RequestPeerType max_quantity:int",
  inputKeyboardButtonUrlAuth:
    "68013e72 KeyboardButton flags:# request_write_access:flags.0?true style:flags.10?KeyboardButtonStyle text:string fwd_text:flags.1?string url:string bot:InputUser",
  inputKeyboardButtonUserProfile:
    "7d5e07c7 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string user_id:InputUser",
  inputMediaAreaChannelPost:
    "2271f2bf MediaArea coordinates:MediaAreaCoordinates channel:InputChannel msg_id:int",
  inputMediaAreaVenue: "b282217f MediaArea coordinates:MediaAreaCoordinates query_id:long result_id:string",
  inputMediaContact:
    "f8ab7dfb InputMedia phone_number:string first_name:string last_name:string vcard:string",
  inputMediaDice: "e66fbf7b InputMedia emoticon:string",
  inputMediaDocument:
    "a8763ab5 InputMedia flags:# spoiler:flags.2?true id:InputDocument video_cover:flags.3?InputPhoto video_timestamp:flags.4?int ttl_seconds:flags.0?int query:flags.1?string",
  inputMediaDocumentExternal:
    "779600f9 InputMedia flags:# spoiler:flags.1?true url:string ttl_seconds:flags.0?int video_cover:flags.2?InputPhoto video_timestamp:flags.3?int",
  inputMediaEmpty: "9664f57f InputMedia",
  inputMediaGame: "d33f43f3 InputMedia id:InputGame",
  inputMediaGeoLive:
    "971fa843 InputMedia flags:# stopped:flags.0?true geo_point:InputGeoPoint heading:flags.2?int period:flags.1?int proximity_notification_radius:flags.3?int",
  inputMediaGeoPoint: "f9c44144 InputMedia geo_point:InputGeoPoint",
  inputMediaInvoice:
    "405fef0d InputMedia flags:# title:string description:string photo:flags.0?InputWebDocument invoice:Invoice payload:bytes provider:flags.3?string provider_data:DataJSON start_param:flags.1?string extended_media:flags.2?InputMedia",
  inputMediaPaidMedia:
    "c4103386 InputMedia flags:# stars_amount:long extended_media:Vector<InputMedia> payload:flags.0?string",
  inputMediaPhoto:
    "e3af4434 InputMedia flags:# spoiler:flags.1?true live_photo:flags.2?true id:InputPhoto ttl_seconds:flags.0?int video:flags.2?InputDocument",
  inputMediaPhotoExternal:
    "e5bbfe1a InputMedia flags:# spoiler:flags.1?true url:string ttl_seconds:flags.0?int",
  inputMediaPoll:
    "883a4108 InputMedia flags:# poll:Poll correct_answers:flags.0?Vector<int> attached_media:flags.3?InputMedia solution:flags.1?string solution_entities:flags.1?Vector<MessageEntity> solution_media:flags.2?InputMedia",
  inputMediaStakeDice: "f3a9244a InputMedia game_hash:string ton_amount:long client_seed:bytes",
  inputMediaStory: "89fdd778 InputMedia peer:InputPeer id:int",
  inputMediaTodo: "9fc55fde InputMedia todo:TodoList",
  inputMediaUploadedDocument:
    "037c9330 InputMedia flags:# nosound_video:flags.3?true force_file:flags.4?true spoiler:flags.5?true file:InputFile thumb:flags.2?InputFile mime_type:string attributes:Vector<DocumentAttribute> stickers:flags.0?Vector<InputDocument> video_cover:flags.6?InputPhoto video_timestamp:flags.7?int ttl_seconds:flags.1?int",
  inputMediaUploadedPhoto:
    "7d8375da InputMedia flags:# spoiler:flags.2?true live_photo:flags.3?true file:InputFile stickers:flags.0?Vector<InputDocument> ttl_seconds:flags.1?int video:flags.3?InputDocument",
  inputMediaVenue:
    "c13d1c11 InputMedia geo_point:InputGeoPoint title:string address:string provider:string venue_id:string venue_type:string",
  inputMediaWebPage:
    "c21b8849 InputMedia flags:# force_large_media:flags.0?true force_small_media:flags.1?true optional:flags.2?true url:string",
  inputMessageCallbackQuery: "acfa1a7e InputMessage id:int query_id:long",
  inputMessageEntityMentionName: "208e68c9 MessageEntity offset:int length:int user_id:InputUser",
  inputMessageID: "a676a322 InputMessage id:int",
  inputMessagePinned: "86872538 InputMessage",
  inputMessageReplyTo: "bad88395 InputMessage id:int",
  inputMessagesFilterChatPhotos: "3a20ecb8 MessagesFilter",
  inputMessagesFilterContacts: "e062db83 MessagesFilter",
  inputMessagesFilterDocument: "9eddf188 MessagesFilter",
  inputMessagesFilterEmpty: "57e2f66c MessagesFilter",
  inputMessagesFilterGeo: "e7026d0d MessagesFilter",
  inputMessagesFilterGif: "ffc86587 MessagesFilter",
  inputMessagesFilterMusic: "3751b49e MessagesFilter",
  inputMessagesFilterMyMentions: "c1f8e69a MessagesFilter",
  inputMessagesFilterPhoneCalls: "80c99768 MessagesFilter flags:# missed:flags.0?true",
  inputMessagesFilterPhotoVideo: "56e9f0e4 MessagesFilter",
  inputMessagesFilterPhotos: "9609a51c MessagesFilter",
  inputMessagesFilterPinned: "1bb00451 MessagesFilter",
  inputMessagesFilterPoll: "fa2bc90a MessagesFilter",
  inputMessagesFilterRoundVideo: "b549da53 MessagesFilter",
  inputMessagesFilterRoundVoice: "7a7c17a4 MessagesFilter",
  inputMessagesFilterUrl: "7ef0dd87 MessagesFilter",
  inputMessagesFilterVideo: "9fc00e65 MessagesFilter",
  inputMessagesFilterVoice: "50f5c392 MessagesFilter",
  inputNotifyBroadcasts: "b1db7c7e InputNotifyPeer",
  inputNotifyChats: "4a95e84e InputNotifyPeer",
  inputNotifyForumTopic: "5c467992 InputNotifyPeer peer:InputPeer top_msg_id:int",
  inputNotifyPeer: "b8bc5b0c InputNotifyPeer peer:InputPeer",
  inputNotifyUsers: "193b4417 InputNotifyPeer",
  inputPageBlockMap: "574b617f PageBlock geo:InputGeoPoint zoom:int w:int h:int caption:PageCaption",
  inputPeerChannel: "27bcbbfc InputPeer channel_id:long access_hash:long",
  inputPeerChannelFromMessage: "bd2a0840 InputPeer peer:InputPeer msg_id:int channel_id:long",
  inputPeerChat: "35a95cb9 InputPeer chat_id:long",
  inputPeerColorCollectible: "b8ea86a9 PeerColor collectible_id:long",
  inputPeerEmpty: "7f3b18ea InputPeer",
  inputPeerNotifySettings:
    "cacb6ae2 InputPeerNotifySettings flags:# show_previews:flags.0?Bool silent:flags.1?Bool mute_until:flags.2?int sound:flags.3?NotificationSound stories_muted:flags.6?Bool stories_hide_sender:flags.7?Bool stories_sound:flags.8?NotificationSound",
  inputPeerPhotoFileLocation:
    "37257e99 InputFileLocation flags:# big:flags.0?true peer:InputPeer photo_id:long",
  inputPeerPhotoFileLocationLegacy:
    "27d69997 InputFileLocation flags:# big:flags.0?true peer:InputPeer volume_id:long local_id:int",
  inputPeerSelf: "7da07ec9 InputPeer",
  inputPeerUser: "dde8a54c InputPeer user_id:long access_hash:long",
  inputPeerUserFromMessage: "a87b0a1c InputPeer peer:InputPeer msg_id:int user_id:long",
  inputPhoneCall: "1e36fded InputPhoneCall id:long access_hash:long",
  inputPhoneContact:
    "6a1dc4be InputContact flags:# client_id:long phone:string first_name:string last_name:string note:flags.0?TextWithEntities",
  inputPhoto: "3bb3b94a InputPhoto id:long access_hash:long file_reference:bytes",
  inputPhotoEmpty: "1cd7bf0d InputPhoto",
  inputPhotoFileLocation:
    "40181ffe InputFileLocation id:long access_hash:long file_reference:bytes thumb_size:string",
  inputPhotoLegacyFileLocation:
    "d83466f3 InputFileLocation id:long access_hash:long file_reference:bytes volume_id:long local_id:int secret:long",
  inputPollAnswer: "199fed96 PollAnswer flags:# text:TextWithEntities media:flags.0?InputMedia",
  inputPrivacyKeyAbout: "3823cc40 InputPrivacyKey",
  inputPrivacyKeyAddedByPhone: "d1219bdd InputPrivacyKey",
  inputPrivacyKeyBirthday: "d65a11cc InputPrivacyKey",
  inputPrivacyKeyChatInvite: "bdfb0426 InputPrivacyKey",
  inputPrivacyKeyForwards: "a4dd4c08 InputPrivacyKey",
  inputPrivacyKeyNoPaidMessages: "bdc597b4 InputPrivacyKey",
  inputPrivacyKeyPhoneCall: "fabadc5f InputPrivacyKey",
  inputPrivacyKeyPhoneNumber: "0352dafa InputPrivacyKey",
  inputPrivacyKeyPhoneP2P: "db9e70d2 InputPrivacyKey",
  inputPrivacyKeyProfilePhoto: "5719bacc InputPrivacyKey",
  inputPrivacyKeySavedMusic: "4dbe9226 InputPrivacyKey",
  inputPrivacyKeyStarGiftsAutoSave: "e1732341 InputPrivacyKey",
  inputPrivacyKeyStatusTimestamp: "4f96cb18 InputPrivacyKey",
  inputPrivacyKeyVoiceMessages: "aee69d68 InputPrivacyKey",
  inputPrivacyValueAllowAll: "184b35ce InputPrivacyRule",
  inputPrivacyValueAllowBots: "5a4fcce5 InputPrivacyRule",
  inputPrivacyValueAllowChatParticipants: "840649cf InputPrivacyRule chats:Vector<long>",
  inputPrivacyValueAllowCloseFriends: "2f453e49 InputPrivacyRule",
  inputPrivacyValueAllowContacts: "0d09e07b InputPrivacyRule",
  inputPrivacyValueAllowPremium: "77cdc9f1 InputPrivacyRule",
  inputPrivacyValueAllowUsers: "131cc67f InputPrivacyRule users:Vector<InputUser>",
  inputPrivacyValueDisallowAll: "d66b66c9 InputPrivacyRule",
  inputPrivacyValueDisallowBots: "c4e57915 InputPrivacyRule",
  inputPrivacyValueDisallowChatParticipants: "e94f0f86 InputPrivacyRule chats:Vector<long>",
  inputPrivacyValueDisallowContacts: "0ba52007 InputPrivacyRule",
  inputPrivacyValueDisallowUsers: "90110467 InputPrivacyRule users:Vector<InputUser>",
  inputQuickReplyShortcut: "24596d41 InputQuickReplyShortcut shortcut:string",
  inputQuickReplyShortcutId: "01190cf1 InputQuickReplyShortcut shortcut_id:int",
  inputReplyToMessage:
    "3bd4b7c2 InputReplyTo flags:# reply_to_msg_id:int top_msg_id:flags.0?int reply_to_peer_id:flags.1?InputPeer quote_text:flags.2?string quote_entities:flags.3?Vector<MessageEntity> quote_offset:flags.4?int monoforum_peer_id:flags.5?InputPeer todo_item_id:flags.6?int poll_option:flags.7?bytes",
  inputReplyToMonoForum: "69d66c45 InputReplyTo monoforum_peer_id:InputPeer",
  inputReplyToStory: "5881323a InputReplyTo peer:InputPeer story_id:int",
  inputRichFileDocument: "83281dbd InputRichFile id:string document:InputDocument",
  inputRichFilePhoto: "9b00622b InputRichFile id:string photo:InputPhoto",
  inputRichMessage:
    "e4c449fc InputRichMessage flags:# rtl:flags.0?true noautolink:flags.1?true blocks:Vector<PageBlock> photos:flags.2?Vector<InputPhoto> documents:flags.3?Vector<InputDocument> users:flags.4?Vector<InputUser>",
  inputRichMessageHTML:
    "dacb836a InputRichMessage flags:# rtl:flags.0?true noautolink:flags.1?true html:string files:flags.2?Vector<InputRichFile>",
  inputRichMessageMarkdown:
    "004b572c InputRichMessage flags:# rtl:flags.0?true noautolink:flags.1?true markdown:string files:flags.2?Vector<InputRichFile>",
  inputSecureFileLocation: "cbc7ee28 InputFileLocation id:long access_hash:long",
  inputSendMessageRichMessageDraftAction:
    "e2b23b51 SendMessageAction random_id:long rich_message:InputRichMessage",
  inputSingleMedia:
    "1cc6e91f InputSingleMedia flags:# media:InputMedia random_id:long message:string entities:flags.0?Vector<MessageEntity>",
  inputStickerSetAnimatedEmoji: "028703c8 InputStickerSet",
  inputStickerSetAnimatedEmojiAnimations: "0cde3739 InputStickerSet",
  inputStickerSetDice: "e67f520e InputStickerSet emoticon:string",
  inputStickerSetEmojiChannelDefaultStatuses: "49748553 InputStickerSet",
  inputStickerSetEmojiDefaultStatuses: "29d0f5ee InputStickerSet",
  inputStickerSetEmojiDefaultTopicIcons: "44c1f8e9 InputStickerSet",
  inputStickerSetEmojiGenericAnimations: "04c4d4ce InputStickerSet",
  inputStickerSetEmpty: "ffb62b95 InputStickerSet",
  inputStickerSetID: "9de7a269 InputStickerSet id:long access_hash:long",
  inputStickerSetPremiumGifts: "c88b3b02 InputStickerSet",
  inputStickerSetShortName: "861cc8a0 InputStickerSet short_name:string",
  inputStickerSetThumb: "9d84f3db InputFileLocation stickerset:InputStickerSet thumb_version:int",
  inputStickerSetThumbLegacy:
    "0dbaeae9 InputFileLocation stickerset:InputStickerSet volume_id:long local_id:int",
  inputStickerSetTonGifts: "1cf671a0 InputStickerSet",
  inputTakeoutFileLocation: "29be5899 InputFileLocation",
  inputUser: "f21158c6 InputUser user_id:long access_hash:long",
  inputUserEmpty: "b98886cf InputUser",
  inputUserFromMessage: "1da448e2 InputUser peer:InputPeer msg_id:int user_id:long",
  inputUserSelf: "f7c1b13f InputUser",
  inputWebDocument:
    "9bed434d InputWebDocument url:string size:int mime_type:string attributes:Vector<DocumentAttribute>",
  inputWebFileAudioAlbumThumbLocation:
    "f46fe924 InputWebFileLocation flags:# small:flags.2?true document:flags.0?InputDocument title:flags.1?string performer:flags.1?string",
  inputWebFileGeoPointLocation:
    "9f2221c9 InputWebFileLocation geo_point:InputGeoPoint access_hash:long w:int h:int zoom:int scale:int",
  inputWebFileLocation: "c239d686 InputWebFileLocation url:string access_hash:long",
  invoice:
    "049ee584 Invoice flags:# test:flags.0?true name_requested:flags.1?true phone_requested:flags.2?true email_requested:flags.3?true shipping_address_requested:flags.4?true flexible:flags.5?true phone_to_provider:flags.6?true email_to_provider:flags.7?true recurring:flags.9?true currency:string prices:Vector<LabeledPrice> max_tip_amount:flags.8?long suggested_tip_amounts:flags.8?Vector<long> terms_url:flags.10?string subscription_period:flags.11?int",
  jsonArray: "f7444763 JSONValue value:Vector<JSONValue>",
  jsonBool: "c7345e6a JSONValue value:Bool",
  jsonNull: "3f6d7b68 JSONValue",
  jsonNumber: "2be0dfa4 JSONValue value:double",
  jsonObject: "99c1d49d JSONValue value:Vector<JSONObjectValue>",
  jsonObjectValue: "c0de1bd9 JSONObjectValue key:string value:JSONValue",
  jsonString: "b71e767a JSONValue value:string",
  keyboardButton: "7d170cff KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string",
  keyboardButtonBuy: "3fa53905 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string",
  keyboardButtonCallback:
    "e62bc960 KeyboardButton flags:# requires_password:flags.0?true style:flags.10?KeyboardButtonStyle text:string data:bytes",
  keyboardButtonCopy:
    "bcc4af10 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string copy_text:string",
  keyboardButtonGame: "89c590f9 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string",
  keyboardButtonRequestGeoLocation:
    "aa40f94d KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string",
  keyboardButtonRequestPeer:
    "5b0f15f5 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string button_id:int peer_type:RequestPeerType max_quantity:int",
  keyboardButtonRequestPhone:
    "417efd8f KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string",
  keyboardButtonRequestPoll:
    "7a11d782 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle quiz:flags.0?Bool text:string",
  keyboardButtonRow: "77608b83 KeyboardButtonRow buttons:Vector<KeyboardButton>",
  keyboardButtonSimpleWebView:
    "e15c4370 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string url:string",
  keyboardButtonStyle:
    "4fdd3430 KeyboardButtonStyle flags:# bg_primary:flags.0?true bg_danger:flags.1?true bg_success:flags.2?true icon:flags.3?long",
  keyboardButtonSwitchInline:
    "991399fc KeyboardButton flags:# same_peer:flags.0?true style:flags.10?KeyboardButtonStyle text:string query:string peer_types:flags.1?Vector<InlineQueryPeerType>",
  keyboardButtonUrl:
    "d80c25ec KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string url:string",
  keyboardButtonUrlAuth:
    "f51006f9 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string fwd_text:flags.0?string url:string button_id:int",
  keyboardButtonUserProfile:
    "c0fd5d09 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string user_id:long",
  keyboardButtonWebView:
    "e846b1a0 KeyboardButton flags:# style:flags.10?KeyboardButtonStyle text:string url:string",
  labeledPrice: "cb296bf8 LabeledPrice label:string amount:long",
  langPackDifference:
    "f385c1f6 LangPackDifference lang_code:string from_version:int version:int strings:Vector<LangPackString>",
  langPackLanguage:
    "eeca5ce3 LangPackLanguage flags:# official:flags.0?true rtl:flags.2?true beta:flags.3?true name:string native_name:string lang_code:string base_lang_code:flags.1?string plural_code:string strings_count:int translated_count:int translations_url:string",
  langPackString: "cad181f6 LangPackString key:string value:string",
  maskCoords: "aed6dbb2 MaskCoords n:int x:double y:double zoom:double",
  mediaAreaChannelPost: "770416af MediaArea coordinates:MediaAreaCoordinates channel_id:long msg_id:int",
  mediaAreaCoordinates:
    "cfc9e002 MediaAreaCoordinates flags:# x:double y:double w:double h:double rotation:double radius:flags.0?double",
  mediaAreaGeoPoint:
    "cad5452d MediaArea flags:# coordinates:MediaAreaCoordinates geo:GeoPoint address:flags.0?GeoPointAddress",
  mediaAreaStarGift: "5787686d MediaArea coordinates:MediaAreaCoordinates slug:string",
  mediaAreaSuggestedReaction:
    "14455871 MediaArea flags:# dark:flags.0?true flipped:flags.1?true coordinates:MediaAreaCoordinates reaction:Reaction",
  mediaAreaUrl: "37381085 MediaArea coordinates:MediaAreaCoordinates url:string",
  mediaAreaVenue:
    "be82db9c MediaArea coordinates:MediaAreaCoordinates geo:GeoPoint title:string address:string provider:string venue_id:string venue_type:string",
  mediaAreaWeather:
    "49a6549c MediaArea coordinates:MediaAreaCoordinates emoji:string temperature_c:double color:int",
  message:
    "7600b9d3 Message flags:# out:flags.1?true mentioned:flags.4?true media_unread:flags.5?true silent:flags.13?true post:flags.14?true from_scheduled:flags.18?true legacy:flags.19?true edit_hide:flags.21?true pinned:flags.24?true noforwards:flags.26?true invert_media:flags.27?true flags2:# offline:flags2.1?true video_processing_pending:flags2.4?true paid_suggested_post_stars:flags2.8?true paid_suggested_post_ton:flags2.9?true id:int from_id:flags.8?Peer from_boosts_applied:flags.29?int from_rank:flags2.12?string peer_id:Peer saved_peer_id:flags.28?Peer fwd_from:flags.2?MessageFwdHeader via_bot_id:flags.11?long via_business_bot_id:flags2.0?long guestchat_via_from:flags2.19?Peer reply_to:flags.3?MessageReplyHeader date:int message:string media:flags.9?MessageMedia reply_markup:flags.6?ReplyMarkup entities:flags.7?Vector<MessageEntity> views:flags.10?int forwards:flags.10?int replies:flags.23?MessageReplies edit_date:flags.15?int post_author:flags.16?string grouped_id:flags.17?long reactions:flags.20?MessageReactions restriction_reason:flags.22?Vector<RestrictionReason> ttl_period:flags.25?int quick_reply_shortcut_id:flags.30?int effect:flags2.2?long factcheck:flags2.3?FactCheck report_delivery_until_date:flags2.5?int paid_message_stars:flags2.6?long suggested_post:flags2.7?SuggestedPost schedule_repeat_period:flags2.10?int summary_from_language:flags2.11?string rich_message:flags2.13?RichMessage",
  messageActionChannelCreate: "95d2ac92 MessageAction title:string",
  messageActionChannelMigrateFrom: "ea3948e9 MessageAction title:string chat_id:long",
  messageActionChatAddUser: "15cefd00 MessageAction users:Vector<long>",
  messageActionChatDeletePhoto: "95e3fbef MessageAction",
  messageActionChatDeleteUser: "a43f30cc MessageAction user_id:long",
  messageActionChatEditPhoto: "7fcb13a8 MessageAction photo:Photo",
  messageActionChatEditTitle: "b5a1ce5a MessageAction title:string",
  messageActionChatJoinedByLink: "031224c3 MessageAction inviter_id:long",
  messageActionChatMigrateTo: "e1037f92 MessageAction channel_id:long",
  messageActionPhoneCall:
    "80e11a7f MessageAction flags:# video:flags.2?true call_id:long reason:flags.0?PhoneCallDiscardReason duration:flags.1?int",
  messageActionPinMessage: "94bd38ed MessageAction",
  messageActionTodoAppendTasks: "c7edbc83 MessageAction list:Vector<TodoItem>",
  messageActionTodoCompletions: "cc7c5c89 MessageAction completed:Vector<int> incompleted:Vector<int>",
  messageActionTopicCreate:
    "0d999256 MessageAction flags:# title_missing:flags.1?true title:string icon_color:int icon_emoji_id:flags.0?long",
  messageActionTopicEdit:
    "c0944820 MessageAction flags:# title:flags.0?string icon_emoji_id:flags.1?long closed:flags.2?Bool hidden:flags.3?Bool",
  messageActionWebViewDataSent: "b4c38cb5 MessageAction text:string",
  messageEmpty: "90a6ca84 Message flags:# id:int peer_id:flags.0?Peer",
  messageEntityBankCard: "761e6af4 MessageEntity offset:int length:int",
  messageEntityBlockquote: "f1ccaaac MessageEntity flags:# collapsed:flags.0?true offset:int length:int",
  messageEntityBold: "bd610bc9 MessageEntity offset:int length:int",
  messageEntityBotCommand: "6cef8ac7 MessageEntity offset:int length:int",
  messageEntityCashtag: "4c4e743f MessageEntity offset:int length:int",
  messageEntityCode: "28a20571 MessageEntity offset:int length:int",
  messageEntityCustomEmoji: "c8cf05f8 MessageEntity offset:int length:int document_id:long",
  messageEntityDiffDelete: "0652c1c5 MessageEntity offset:int length:int",
  messageEntityDiffInsert: "71777116 MessageEntity offset:int length:int",
  messageEntityDiffReplace: "c6c1e5a7 MessageEntity offset:int length:int old_text:string",
  messageEntityEmail: "64e475c2 MessageEntity offset:int length:int",
  messageEntityFormattedDate:
    "904ac7c7 MessageEntity flags:# relative:flags.0?true short_time:flags.1?true long_time:flags.2?true short_date:flags.3?true long_date:flags.4?true day_of_week:flags.5?true offset:int length:int date:int",
  messageEntityHashtag: "6f635b0d MessageEntity offset:int length:int",
  messageEntityItalic: "826f8b60 MessageEntity offset:int length:int",
  messageEntityMention: "fa04579d MessageEntity offset:int length:int",
  messageEntityMentionName: "dc7b1140 MessageEntity offset:int length:int user_id:long",
  messageEntityPhone: "9b69e34b MessageEntity offset:int length:int",
  messageEntityPre: "73924be0 MessageEntity offset:int length:int language:string",
  messageEntitySpoiler: "32ca960f MessageEntity offset:int length:int",
  messageEntityStrike: "bf0693d4 MessageEntity offset:int length:int",
  messageEntityTextUrl: "76a6d327 MessageEntity offset:int length:int url:string",
  messageEntityUnderline: "9c4e7e8b MessageEntity offset:int length:int",
  messageEntityUnknown: "bb92ba95 MessageEntity offset:int length:int",
  messageEntityUrl: "6ed02538 MessageEntity offset:int length:int",
  messageExtendedMedia: "ee479c64 MessageExtendedMedia media:MessageMedia",
  messageExtendedMediaPreview:
    "ad628cc8 MessageExtendedMedia flags:# w:flags.0?int h:flags.0?int thumb:flags.1?PhotoSize video_duration:flags.2?int",
  messageFwdHeader:
    "4e4df4bb MessageFwdHeader flags:# imported:flags.7?true saved_out:flags.11?true from_id:flags.0?Peer from_name:flags.5?string date:int channel_post:flags.2?int post_author:flags.3?string saved_from_peer:flags.4?Peer saved_from_msg_id:flags.4?int saved_from_id:flags.8?Peer saved_from_name:flags.9?string saved_date:flags.10?int psa_type:flags.6?string",
  messageMediaContact:
    "70322949 MessageMedia phone_number:string first_name:string last_name:string vcard:string user_id:long",
  messageMediaDice:
    "08cbec07 MessageMedia flags:# value:int emoticon:string game_outcome:flags.0?messages.EmojiGameOutcome",
  messageMediaDocument:
    "52d8ccd9 MessageMedia flags:# nopremium:flags.3?true spoiler:flags.4?true video:flags.6?true round:flags.7?true voice:flags.8?true document:flags.0?Document alt_documents:flags.5?Vector<Document> video_cover:flags.9?Photo video_timestamp:flags.10?int ttl_seconds:flags.2?int",
  messageMediaEmpty: "3ded6320 MessageMedia",
  messageMediaGame: "fdb19008 MessageMedia game:Game",
  messageMediaGeo: "56e0d474 MessageMedia geo:GeoPoint",
  messageMediaGeoLive:
    "b940c666 MessageMedia flags:# geo:GeoPoint heading:flags.0?int period:int proximity_notification_radius:flags.1?int",
  messageMediaGiveaway:
    "aa073beb MessageMedia flags:# only_new_subscribers:flags.0?true winners_are_visible:flags.2?true channels:Vector<long> countries_iso2:flags.1?Vector<string> prize_description:flags.3?string quantity:int months:flags.4?int stars:flags.5?long until_date:int",
  messageMediaGiveawayResults:
    "ceaa3ea1 MessageMedia flags:# only_new_subscribers:flags.0?true refunded:flags.2?true channel_id:long additional_peers_count:flags.3?int launch_msg_id:int winners_count:int unclaimed_count:int winners:Vector<long> months:flags.4?int stars:flags.5?long prize_description:flags.1?string until_date:int",
  messageMediaInvoice:
    "f6a548d3 MessageMedia flags:# shipping_address_requested:flags.1?true test:flags.3?true title:string description:string photo:flags.0?WebDocument receipt_msg_id:flags.2?int currency:string total_amount:long start_param:string extended_media:flags.4?MessageExtendedMedia",
  messageMediaPaidMedia:
    "a8852491 MessageMedia stars_amount:long extended_media:Vector<MessageExtendedMedia>",
  messageMediaPhoto:
    "e216eb63 MessageMedia flags:# spoiler:flags.3?true live_photo:flags.4?true photo:flags.0?Photo ttl_seconds:flags.2?int video:flags.4?Document",
  messageMediaPoll:
    "773f4e66 MessageMedia flags:# poll:Poll results:PollResults attached_media:flags.0?MessageMedia",
  messageMediaStory:
    "68cb6283 MessageMedia flags:# via_mention:flags.1?true peer:Peer id:int story:flags.0?StoryItem",
  messageMediaToDo: "8a53b014 MessageMedia flags:# todo:TodoList completions:flags.0?Vector<TodoCompletion>",
  messageMediaUnsupported: "9f84f49e MessageMedia",
  messageMediaVenue:
    "2ec0533f MessageMedia geo:GeoPoint title:string address:string provider:string venue_id:string venue_type:string",
  messageMediaVideoStream: "ca5cab89 MessageMedia flags:# rtmp_stream:flags.0?true call:InputGroupCall",
  messageMediaWebPage:
    "ddf10c3b MessageMedia flags:# force_large_media:flags.0?true force_small_media:flags.1?true manual:flags.3?true safe:flags.4?true webpage:WebPage",
  messagePeerReaction:
    "8c79b63c MessagePeerReaction flags:# big:flags.0?true unread:flags.1?true my:flags.2?true peer_id:Peer date:int reaction:Reaction",
  messagePeerVote: "b6cc2d5c MessagePeerVote peer:Peer option:bytes date:int",
  messageRange: "0ae30253 MessageRange min_id:int max_id:int",
  messageReactions:
    "0a339f0b MessageReactions flags:# min:flags.0?true can_see_list:flags.2?true reactions_as_tags:flags.3?true results:Vector<ReactionCount> recent_reactions:flags.1?Vector<MessagePeerReaction> top_reactors:flags.4?Vector<MessageReactor>",
  messageReplies:
    "83d60fc2 MessageReplies flags:# comments:flags.0?true replies:int replies_pts:int recent_repliers:flags.1?Vector<Peer> channel_id:flags.0?long max_id:flags.2?int read_max_id:flags.3?int",
  messageReplyHeader:
    "1b97dd66 MessageReplyHeader flags:# reply_to_scheduled:flags.2?true forum_topic:flags.3?true quote:flags.9?true reply_to_msg_id:flags.4?int reply_to_peer_id:flags.0?Peer reply_from:flags.5?MessageFwdHeader reply_media:flags.8?MessageMedia reply_to_top_id:flags.1?int quote_text:flags.6?string quote_entities:flags.7?Vector<MessageEntity> quote_offset:flags.10?int todo_item_id:flags.11?int poll_option:flags.12?bytes",
  messageReplyStoryHeader: "0e5af939 MessageReplyHeader peer:Peer story_id:int",
  messageReportOption: "7903e3d9 MessageReportOption text:string option:bytes",
  messageService:
    "7a800e0a Message flags:# out:flags.1?true mentioned:flags.4?true media_unread:flags.5?true reactions_are_possible:flags.9?true silent:flags.13?true post:flags.14?true legacy:flags.19?true id:int from_id:flags.8?Peer peer_id:Peer saved_peer_id:flags.28?Peer reply_to:flags.3?MessageReplyHeader date:int action:MessageAction reactions:flags.20?MessageReactions ttl_period:flags.25?int",
  messageViews:
    "455b853d MessageViews flags:# views:flags.0?int forwards:flags.1?int replies:flags.2?MessageReplies",
  "messages.affectedHistory": "b45c69d1 messages.AffectedHistory pts:int pts_count:int offset:int",
  "messages.affectedMessages": "84d19185 messages.AffectedMessages pts:int pts_count:int",
  "messages.allStickers": "cdbbcebb messages.AllStickers hash:long sets:Vector<StickerSet>",
  "messages.availableReactions":
    "768e3aad messages.AvailableReactions hash:int reactions:Vector<AvailableReaction>",
  "messages.botApp":
    "eb50adf5 messages.BotApp flags:# inactive:flags.0?true request_write_access:flags.1?true has_settings:flags.2?true app:BotApp",
  "messages.botCallbackAnswer":
    "36585ea4 messages.BotCallbackAnswer flags:# alert:flags.1?true has_url:flags.3?true native_ui:flags.4?true message:flags.0?string url:flags.2?string cache_time:int",
  "messages.channelMessages":
    "c776ba4e messages.Messages flags:# inexact:flags.1?true pts:int count:int offset_id_offset:flags.2?int messages:Vector<Message> topics:Vector<ForumTopic> chats:Vector<Chat> users:Vector<User>",
  "messages.chatFull": "e5d7d19c messages.ChatFull full_chat:ChatFull chats:Vector<Chat> users:Vector<User>",
  "messages.chatInviteJoinResultOk": "445663a7 messages.ChatInviteJoinResult updates:Updates",
  "messages.chats": "64ff9fd5 messages.Chats chats:Vector<Chat>",
  "messages.dhConfig": "2c221edd messages.DhConfig g:int p:bytes version:int random:bytes",
  "messages.dialogFilters":
    "2ad93719 messages.DialogFilters flags:# tags_enabled:flags.0?true filters:Vector<DialogFilter>",
  "messages.dialogsSlice":
    "71e094f3 messages.Dialogs count:int dialogs:Vector<Dialog> messages:Vector<Message> chats:Vector<Chat> users:Vector<User>",
  "messages.discussionMessage":
    "a6341782 messages.DiscussionMessage flags:# messages:Vector<Message> max_id:flags.0?int read_inbox_max_id:flags.1?int read_outbox_max_id:flags.2?int unread_count:int chats:Vector<Chat> users:Vector<User>",
  "messages.emojiGameOutcome":
    "da2ad647 messages.EmojiGameOutcome seed:bytes stake_ton_amount:long ton_amount:long",
  "messages.forumTopics":
    "367617d3 messages.ForumTopics flags:# order_by_create_date:flags.0?true count:int topics:Vector<ForumTopic> messages:Vector<Message> chats:Vector<Chat> users:Vector<User> pts:int",
  "messages.invitedUsers":
    "7f5defa6 messages.InvitedUsers updates:Updates missing_invitees:Vector<MissingInvitee>",
  "messages.messageReactionsList":
    "31bd492d messages.MessageReactionsList flags:# count:int reactions:Vector<MessagePeerReaction> chats:Vector<Chat> users:Vector<User> next_offset:flags.0?string",
  "messages.messageViews":
    "b6c4f543 messages.MessageViews views:Vector<MessageViews> chats:Vector<Chat> users:Vector<User>",
  "messages.messages":
    "1d73e7ea messages.Messages messages:Vector<Message> topics:Vector<ForumTopic> chats:Vector<Chat> users:Vector<User>",
  "messages.messagesSlice":
    "5f206716 messages.Messages flags:# inexact:flags.1?true count:int next_rate:flags.0?int offset_id_offset:flags.2?int search_flood:flags.3?SearchPostsFlood messages:Vector<Message> topics:Vector<ForumTopic> chats:Vector<Chat> users:Vector<User>",
  "messages.peerDialogs":
    "3371c354 messages.PeerDialogs dialogs:Vector<Dialog> messages:Vector<Message> chats:Vector<Chat> users:Vector<User> state:updates.State",
  "messages.peerSettings":
    "6880b94d messages.PeerSettings settings:PeerSettings chats:Vector<Chat> users:Vector<User>",
  "messages.recentStickers":
    "88d37c56 messages.RecentStickers hash:long packs:Vector<StickerPack> stickers:Vector<Document> dates:Vector<int>",
  "messages.savedDialogs":
    "f83ae221 messages.SavedDialogs dialogs:Vector<SavedDialog> messages:Vector<Message> chats:Vector<Chat> users:Vector<User>",
  "messages.searchCounter":
    "e844ebff messages.SearchCounter flags:# inexact:flags.1?true filter:MessagesFilter count:int",
  "messages.sentEncryptedFile": "9493ff32 messages.SentEncryptedMessage date:int file:EncryptedFile",
  "messages.sentEncryptedMessage": "560f8935 messages.SentEncryptedMessage date:int",
  "messages.stickerSet":
    "6e153f16 messages.StickerSet set:StickerSet packs:Vector<StickerPack> keywords:Vector<StickerKeyword> documents:Vector<Document>",
  "messages.stickerSetInstallResultSuccess": "38641628 messages.StickerSetInstallResult",
  "messages.translateResult": "33db32f8 messages.TranslatedText result:Vector<TextWithEntities>",
  "messages.votesList":
    "4899484e messages.VotesList flags:# count:int votes:Vector<MessagePeerVote> chats:Vector<Chat> users:Vector<User> next_offset:flags.0?string",
  "messages.webPagePreview":
    "8c9a88ac messages.WebPagePreview media:MessageMedia chats:Vector<Chat> users:Vector<User>",
  missingInvitee:
    "628c9224 MissingInvitee flags:# premium_would_allow_invite:flags.0?true premium_required_for_pm:flags.1?true user_id:long",
  notificationSoundDefault: "97e8bebe NotificationSound",
  notificationSoundLocal: "830b9ae4 NotificationSound title:string data:string",
  notificationSoundNone: "6f0c34df NotificationSound",
  notificationSoundRingtone: "ff6c8049 NotificationSound id:long",
  notifyBroadcasts: "d612e8ef NotifyPeer",
  notifyChats: "c007cec3 NotifyPeer",
  notifyPeer: "9fd40bd8 NotifyPeer peer:Peer",
  notifyUsers: "b4c83b4c NotifyPeer",
  page: "98657f0d Page flags:# part:flags.0?true rtl:flags.1?true v2:flags.2?true url:string blocks:Vector<PageBlock> photos:Vector<Photo> documents:Vector<Document> views:flags.3?int",
  pageBlockAnchor: "ce0d37b0 PageBlock name:string",
  pageBlockAudio: "804361ea PageBlock audio_id:long caption:PageCaption",
  pageBlockAuthorDate: "baafe5e0 PageBlock author:RichText published_date:int",
  pageBlockBlockquote: "263d7c26 PageBlock text:RichText caption:RichText",
  pageBlockBlockquoteBlocks: "0e6e47c4 PageBlock blocks:Vector<PageBlock> caption:RichText",
  pageBlockChannel: "ef1751b5 PageBlock channel:Chat",
  pageBlockCollage: "65a0fa4d PageBlock items:Vector<PageBlock> caption:PageCaption",
  pageBlockCover: "39f23300 PageBlock cover:PageBlock",
  pageBlockDetails: "76768bed PageBlock flags:# open:flags.0?true blocks:Vector<PageBlock> title:RichText",
  pageBlockDivider: "db20b188 PageBlock",
  pageBlockEmbed:
    "a8718dc5 PageBlock flags:# full_width:flags.0?true allow_scrolling:flags.3?true url:flags.1?string html:flags.2?string poster_photo_id:flags.4?long w:flags.5?int h:flags.5?int caption:PageCaption",
  pageBlockEmbedPost:
    "f259a80b PageBlock url:string webpage_id:long author_photo_id:long author:string date:int blocks:Vector<PageBlock> caption:PageCaption",
  pageBlockFooter: "48870999 PageBlock text:RichText",
  pageBlockHeader: "bfd064ec PageBlock text:RichText",
  pageBlockHeading1: "baff072f PageBlock text:RichText",
  pageBlockHeading2: "096b2aec PageBlock text:RichText",
  pageBlockHeading3: "67e731ad PageBlock text:RichText",
  pageBlockHeading4: "b532772b PageBlock text:RichText",
  pageBlockHeading5: "dbbe6c6a PageBlock text:RichText",
  pageBlockHeading6: "682a41a9 PageBlock text:RichText",
  pageBlockKicker: "1e148390 PageBlock text:RichText",
  pageBlockList: "e4e88011 PageBlock items:Vector<PageListItem>",
  pageBlockMap: "a44f3ef6 PageBlock geo:GeoPoint zoom:int w:int h:int caption:PageCaption",
  pageBlockMath: "59080c20 PageBlock source:string",
  pageBlockOrderedList:
    "1fd6f6c1 PageBlock flags:# reversed:flags.2?true items:Vector<PageListOrderedItem> start:flags.0?int type:flags.1?string",
  pageBlockParagraph: "467a0766 PageBlock text:RichText",
  pageBlockPhoto:
    "1759c560 PageBlock flags:# spoiler:flags.1?true photo_id:long caption:PageCaption url:flags.0?string webpage_id:flags.0?long",
  pageBlockPreformatted: "c070d93e PageBlock text:RichText language:string",
  pageBlockPullquote: "4f4456d3 PageBlock text:RichText caption:RichText",
  pageBlockRelatedArticles: "16115a96 PageBlock title:RichText articles:Vector<PageRelatedArticle>",
  pageBlockSlideshow: "031f9590 PageBlock items:Vector<PageBlock> caption:PageCaption",
  pageBlockSubheader: "f12bb6e1 PageBlock text:RichText",
  pageBlockSubtitle: "8ffa9a1f PageBlock text:RichText",
  pageBlockTable:
    "bf4dea82 PageBlock flags:# bordered:flags.0?true striped:flags.1?true title:RichText rows:Vector<PageTableRow>",
  pageBlockThinking: "3c29a3e2 PageBlock text:RichText",
  pageBlockTitle: "70abc3fd PageBlock text:RichText",
  pageBlockUnsupported: "13567e8a PageBlock",
  pageBlockVideo:
    "7c8fe7b6 PageBlock flags:# autoplay:flags.0?true loop:flags.1?true spoiler:flags.2?true video_id:long caption:PageCaption",
  pageCaption: "6f747657 PageCaption text:RichText credit:RichText",
  pageListItemBlocks:
    "63ca67aa PageListItem flags:# checkbox:flags.0?true checked:flags.1?true blocks:Vector<PageBlock>",
  pageListItemText: "2f58683c PageListItem flags:# checkbox:flags.0?true checked:flags.1?true text:RichText",
  pageListOrderedItemBlocks:
    "8ff2d5f0 PageListOrderedItem flags:# checkbox:flags.0?true checked:flags.1?true num:flags.2?string blocks:Vector<PageBlock> value:flags.3?int type:flags.4?string",
  pageListOrderedItemText:
    "15031189 PageListOrderedItem flags:# checkbox:flags.0?true checked:flags.1?true num:flags.2?string text:RichText value:flags.3?int type:flags.4?string",
  pageRelatedArticle:
    "b390dc08 PageRelatedArticle flags:# url:string webpage_id:long title:flags.0?string description:flags.1?string photo_id:flags.2?long author:flags.3?string published_date:flags.4?int",
  pageTableCell:
    "34566b6a PageTableCell flags:# header:flags.0?true align_center:flags.3?true align_right:flags.4?true valign_middle:flags.5?true valign_bottom:flags.6?true text:flags.7?RichText colspan:flags.1?int rowspan:flags.2?int",
  pageTableRow: "e0c0c5e5 PageTableRow cells:Vector<PageTableCell>",
  passwordKdfAlgoSHA256SHA256PBKDF2HMACSHA512iter100000SHA256ModPow:
    "3a912d4a PasswordKdfAlgo salt1:bytes salt2:bytes g:int p:bytes",
  peerBlocked: "e8fd8014 PeerBlocked peer_id:Peer date:int",
  peerChannel: "a2a5371e Peer channel_id:long",
  peerChat: "36c6019a Peer chat_id:long",
  peerColor: "b54b5acf PeerColor flags:# color:flags.0?int background_emoji_id:flags.1?long",
  peerColorCollectible:
    "b9c0639a PeerColor flags:# collectible_id:long gift_emoji_id:long background_emoji_id:long accent_color:int colors:Vector<int> dark_accent_color:flags.0?int dark_colors:flags.1?Vector<int>",
  peerNotifySettings:
    "99622c0c PeerNotifySettings flags:# show_previews:flags.0?Bool silent:flags.1?Bool mute_until:flags.2?int ios_sound:flags.3?NotificationSound android_sound:flags.4?NotificationSound other_sound:flags.5?NotificationSound stories_muted:flags.6?Bool stories_hide_sender:flags.7?Bool stories_ios_sound:flags.8?NotificationSound stories_android_sound:flags.9?NotificationSound stories_other_sound:flags.10?NotificationSound",
  peerSettings:
    "f47741f7 PeerSettings flags:# report_spam:flags.0?true add_contact:flags.1?true block_contact:flags.2?true share_contact:flags.3?true need_contacts_exception:flags.4?true report_geo:flags.5?true autoarchived:flags.7?true invite_members:flags.8?true request_chat_broadcast:flags.10?true business_bot_paused:flags.11?true business_bot_can_reply:flags.12?true geo_distance:flags.6?int request_chat_title:flags.9?string request_chat_date:flags.9?int business_bot_id:flags.13?long business_bot_manage_url:flags.13?string charge_paid_message_stars:flags.14?long registration_month:flags.15?string phone_country:flags.16?string name_change_date:flags.17?int photo_change_date:flags.18?int",
  peerStories: "9a35e999 PeerStories flags:# peer:Peer max_read_id:flags.0?int stories:Vector<StoryItem>",
  peerUser: "59511722 Peer user_id:long",
  "phone.phoneCall": "ec82e140 phone.PhoneCall phone_call:PhoneCall users:Vector<User>",
  phoneCall:
    "30535af5 PhoneCall flags:# p2p_allowed:flags.5?true video:flags.6?true conference_supported:flags.8?true id:long access_hash:long date:int admin_id:long participant_id:long g_a_or_b:bytes key_fingerprint:long protocol:PhoneCallProtocol connections:Vector<PhoneConnection> start_date:int custom_parameters:flags.7?DataJSON",
  phoneCallAccepted:
    "3660c311 PhoneCall flags:# video:flags.6?true id:long access_hash:long date:int admin_id:long participant_id:long g_b:bytes protocol:PhoneCallProtocol",
  phoneCallDiscardReasonBusy: "faf7e8c9 PhoneCallDiscardReason",
  phoneCallDiscardReasonDisconnect: "e095c1a0 PhoneCallDiscardReason",
  phoneCallDiscardReasonHangup: "57adc690 PhoneCallDiscardReason",
  phoneCallDiscardReasonMigrateConferenceCall: "9fbbf1f7 PhoneCallDiscardReason slug:string",
  phoneCallDiscardReasonMissed: "85e42301 PhoneCallDiscardReason",
  phoneCallDiscarded:
    "50ca4de1 PhoneCall flags:# need_rating:flags.2?true need_debug:flags.3?true video:flags.6?true id:long reason:flags.0?PhoneCallDiscardReason duration:flags.1?int",
  phoneCallProtocol:
    "fc878fc8 PhoneCallProtocol flags:# udp_p2p:flags.0?true udp_reflector:flags.1?true min_layer:int max_layer:int library_versions:Vector<string>",
  phoneCallRequested:
    "14b0ed0c PhoneCall flags:# video:flags.6?true id:long access_hash:long date:int admin_id:long participant_id:long g_a_hash:bytes protocol:PhoneCallProtocol",
  phoneCallWaiting:
    "c5226f17 PhoneCall flags:# video:flags.6?true id:long access_hash:long date:int admin_id:long participant_id:long protocol:PhoneCallProtocol receive_date:flags.0?int",
  photo:
    "fb197a65 Photo flags:# has_stickers:flags.0?true id:long access_hash:long file_reference:bytes date:int sizes:Vector<PhotoSize> video_sizes:flags.1?Vector<VideoSize> dc_id:int",
  photoCachedSize: "021e1ad6 PhotoSize type:string w:int h:int bytes:bytes",
  photoEmpty: "2331b22d Photo id:long",
  photoPathSize: "d8214d41 PhotoSize type:string bytes:bytes",
  photoSize: "75c78e60 PhotoSize type:string w:int h:int size:int",
  photoSizeEmpty: "0e17e23c PhotoSize type:string",
  photoSizeProgressive: "fa3efb95 PhotoSize type:string w:int h:int sizes:Vector<int>",
  photoStrippedSize: "e0b0bc2e PhotoSize type:string bytes:bytes",
  "photos.photo": "20212ca8 photos.Photo photo:Photo users:Vector<User>",
  "photos.photosSlice": "15051f54 photos.Photos count:int photos:Vector<Photo> users:Vector<User>",
  poll: "966e2dbf Poll id:long flags:# closed:flags.0?true public_voters:flags.1?true multiple_choice:flags.2?true quiz:flags.3?true open_answers:flags.6?true revoting_disabled:flags.7?true shuffle_answers:flags.8?true hide_results_until_close:flags.9?true creator:flags.10?true subscribers_only:flags.11?true question:TextWithEntities answers:Vector<PollAnswer> close_period:flags.4?int close_date:flags.5?int countries_iso2:flags.12?Vector<string> hash:long",
  pollAnswer:
    "4b7d786a PollAnswer flags:# text:TextWithEntities option:bytes media:flags.0?MessageMedia added_by:flags.1?Peer date:flags.1?int",
  pollAnswerVoters:
    "3645230a PollAnswerVoters flags:# chosen:flags.0?true correct:flags.1?true option:bytes voters:flags.2?int recent_voters:flags.2?Vector<Peer>",
  pollResults:
    "ba7bb15e PollResults flags:# min:flags.0?true has_unread_votes:flags.6?true can_view_stats:flags.7?true results:flags.1?Vector<PollAnswerVoters> total_voters:flags.2?int recent_voters:flags.3?Vector<Peer> solution:flags.4?string solution_entities:flags.4?Vector<MessageEntity> solution_media:flags.5?MessageMedia",
  privacyKeyAbout: "a486b761 PrivacyKey",
  privacyKeyAddedByPhone: "42ffd42b PrivacyKey",
  privacyKeyBirthday: "2000a518 PrivacyKey",
  privacyKeyChatInvite: "500e6dfa PrivacyKey",
  privacyKeyForwards: "69ec56a3 PrivacyKey",
  privacyKeyNoPaidMessages: "17d348d2 PrivacyKey",
  privacyKeyPhoneCall: "3d662b7b PrivacyKey",
  privacyKeyPhoneNumber: "d19ae46d PrivacyKey",
  privacyKeyPhoneP2P: "39491cc8 PrivacyKey",
  privacyKeyProfilePhoto: "96151fed PrivacyKey",
  privacyKeySavedMusic: "ff7a571b PrivacyKey",
  privacyKeyStarGiftsAutoSave: "2ca4fdf8 PrivacyKey",
  privacyKeyStatusTimestamp: "bc2eab30 PrivacyKey",
  privacyKeyVoiceMessages: "0697f414 PrivacyKey",
  privacyValueAllowAll: "65427b82 PrivacyRule",
  privacyValueAllowBots: "21461b5d PrivacyRule",
  privacyValueAllowChatParticipants: "6b134e8e PrivacyRule chats:Vector<long>",
  privacyValueAllowCloseFriends: "f7e8d89b PrivacyRule",
  privacyValueAllowContacts: "fffe1bac PrivacyRule",
  privacyValueAllowPremium: "ece9814b PrivacyRule",
  privacyValueAllowUsers: "b8905fb2 PrivacyRule users:Vector<long>",
  privacyValueDisallowAll: "8b73e763 PrivacyRule",
  privacyValueDisallowBots: "f6a5f82f PrivacyRule",
  privacyValueDisallowChatParticipants: "41c87565 PrivacyRule chats:Vector<long>",
  privacyValueDisallowContacts: "f888fa1a PrivacyRule",
  privacyValueDisallowUsers: "e4621141 PrivacyRule users:Vector<long>",
  reactionCount: "a3d1cb80 ReactionCount flags:# chosen_order:flags.0?int reaction:Reaction count:int",
  reactionCustomEmoji: "8935fc73 Reaction document_id:long",
  reactionEmoji: "1b2286b8 Reaction emoticon:string",
  reactionEmpty: "79f5d419 Reaction",
  reactionPaid: "523da4eb Reaction",
  recentStory: "711d692d RecentStory flags:# live:flags.0?true max_id:flags.1?int",
  replyInlineMarkup: "48a30254 ReplyMarkup rows:Vector<KeyboardButtonRow>",
  replyKeyboardForceReply:
    "86b40b08 ReplyMarkup flags:# single_use:flags.1?true selective:flags.2?true placeholder:flags.3?string",
  replyKeyboardHide: "a03e5b85 ReplyMarkup flags:# selective:flags.2?true",
  replyKeyboardMarkup:
    "85dd99d1 ReplyMarkup flags:# resize:flags.0?true single_use:flags.1?true selective:flags.2?true persistent:flags.4?true rows:Vector<KeyboardButtonRow> placeholder:flags.3?string",
  reportResultChooseOption: "f0e4e0b6 ReportResult title:string options:Vector<MessageReportOption>",
  reportResultReported: "8db33c4b ReportResult",
  requestPeerTypeBroadcast:
    "339bef6c RequestPeerType flags:# creator:flags.0?true has_username:flags.3?Bool user_admin_rights:flags.1?ChatAdminRights bot_admin_rights:flags.2?ChatAdminRights",
  requestPeerTypeChat:
    "c9f06e1b RequestPeerType flags:# creator:flags.0?true bot_participant:flags.5?true has_username:flags.3?Bool forum:flags.4?Bool user_admin_rights:flags.1?ChatAdminRights bot_admin_rights:flags.2?ChatAdminRights",
  requestPeerTypeCreateBot:
    "3e81e078 RequestPeerType flags:# bot_managed:flags.0?true suggested_name:flags.1?string suggested_username:flags.2?string",
  requestPeerTypeUser: "5f3b8a00 RequestPeerType flags:# bot:flags.0?Bool premium:flags.1?Bool",
  restrictionReason: "d072acb4 RestrictionReason platform:string reason:string text:string",
  richMessage:
    "baf39d8b RichMessage flags:# rtl:flags.0?true part:flags.1?true blocks:Vector<PageBlock> photos:Vector<Photo> documents:Vector<Document>",
  securePasswordKdfAlgoPBKDF2HMACSHA512iter100000: "bbf2dda0 SecurePasswordKdfAlgo salt:bytes",
  sendAsPeer: "b81c7034 SendAsPeer flags:# premium_required:flags.0?true peer:Peer",
  sendMessageCancelAction: "fd5ec8f5 SendMessageAction",
  sendMessageChooseContactAction: "628cbc6f SendMessageAction",
  sendMessageChooseStickerAction: "b05ac6b1 SendMessageAction",
  sendMessageEmojiInteraction: "25972bcb SendMessageAction emoticon:string msg_id:int interaction:DataJSON",
  sendMessageEmojiInteractionSeen: "b665902e SendMessageAction emoticon:string",
  sendMessageGamePlayAction: "dd6a8f48 SendMessageAction",
  sendMessageGeoLocationAction: "176f8ba1 SendMessageAction",
  sendMessageHistoryImportAction: "dbda9246 SendMessageAction progress:int",
  sendMessageRecordAudioAction: "d52f73f7 SendMessageAction",
  sendMessageRecordRoundAction: "88f27fbc SendMessageAction",
  sendMessageRecordVideoAction: "a187d66f SendMessageAction",
  sendMessageRichMessageDraftAction: "a2cb24f9 SendMessageAction random_id:long rich_message:RichMessage",
  sendMessageTextDraftAction: "376d975c SendMessageAction random_id:long text:TextWithEntities",
  sendMessageTypingAction: "16bf744e SendMessageAction",
  sendMessageUploadAudioAction: "f351d7ab SendMessageAction progress:int",
  sendMessageUploadDocumentAction: "aa0cd9e4 SendMessageAction progress:int",
  sendMessageUploadPhotoAction: "d1d34a26 SendMessageAction progress:int",
  sendMessageUploadRoundAction: "243e1c66 SendMessageAction progress:int",
  sendMessageUploadVideoAction: "e9763aec SendMessageAction progress:int",
  speakingInGroupCallAction: "d92c2285 SendMessageAction",
  starGift:
    "313a9547 StarGift flags:# limited:flags.0?true sold_out:flags.1?true birthday:flags.2?true require_premium:flags.7?true limited_per_user:flags.8?true peer_color_available:flags.10?true auction:flags.11?true id:long sticker:Document stars:long availability_remains:flags.0?int availability_total:flags.0?int availability_resale:flags.4?long convert_stars:long first_sale_date:flags.1?int last_sale_date:flags.1?int upgrade_stars:flags.3?long resell_min_stars:flags.4?long title:flags.5?string released_by:flags.6?Peer per_user_total:flags.8?int per_user_remains:flags.8?int locked_until_date:flags.9?int auction_slug:flags.11?string gifts_per_round:flags.11?int auction_start_date:flags.11?int upgrade_variants:flags.12?int background:flags.13?StarGiftBackground",
  starGiftAttributeBackdrop:
    "9f2504e4 StarGiftAttribute name:string backdrop_id:int center_color:int edge_color:int pattern_color:int text_color:int rarity:StarGiftAttributeRarity",
  starGiftAttributeModel:
    "565251e2 StarGiftAttribute flags:# crafted:flags.0?true name:string document:Document rarity:StarGiftAttributeRarity",
  starGiftAttributeOriginalDetails:
    "e0bff26c StarGiftAttribute flags:# sender_id:flags.0?Peer recipient_id:Peer date:int message:flags.1?TextWithEntities",
  starGiftAttributePattern:
    "4e7085ea StarGiftAttribute name:string document:Document rarity:StarGiftAttributeRarity",
  starGiftAttributeRarity: "36437737 StarGiftAttributeRarity permille:int",
  starGiftAttributeRarityEpic: "78fbf3a8 StarGiftAttributeRarity",
  starGiftAttributeRarityLegendary: "cef7e7a8 StarGiftAttributeRarity",
  starGiftAttributeRarityRare: "f08d516b StarGiftAttributeRarity",
  starGiftAttributeRarityUncommon: "dbce6389 StarGiftAttributeRarity",
  starGiftBackground: "aff56398 StarGiftBackground center_color:int edge_color:int text_color:int",
  starGiftUnique:
    "85f0a9cd StarGift flags:# require_premium:flags.6?true resale_ton_only:flags.7?true theme_available:flags.9?true burned:flags.14?true crafted:flags.15?true id:long gift_id:long title:string slug:string num:int owner_id:flags.0?Peer owner_name:flags.1?string owner_address:flags.2?string attributes:Vector<StarGiftAttribute> availability_issued:int availability_total:int gift_address:flags.3?string resell_amount:flags.4?Vector<StarsAmount> released_by:flags.5?Peer value_amount:flags.8?long value_currency:flags.8?string value_usd_amount:flags.8?long theme_peer:flags.10?Peer peer_color:flags.11?PeerColor host_id:flags.12?Peer offer_min_stars:flags.13?int craft_chance_permille:flags.16?int",
  starsAmount: "bbb6b4a3 StarsAmount amount:long nanos:int",
  starsSubscriptionPricing: "05416d58 StarsSubscriptionPricing period:int amount:long",
  starsTonAmount: "74aee3e0 StarsAmount amount:long",
  stickerPack: "12b299d4 StickerPack emoticon:string documents:Vector<long>",
  stickerSet:
    "2dd14edc StickerSet flags:# archived:flags.1?true official:flags.2?true masks:flags.3?true emojis:flags.7?true text_color:flags.9?true channel_emoji_status:flags.10?true creator:flags.11?true installed_date:flags.0?int id:long access_hash:long title:string short_name:string thumbs:flags.4?Vector<PhotoSize> thumb_dc_id:flags.4?int thumb_version:flags.4?int thumb_document_id:flags.8?long count:int hash:int",
  "storage.filePng": "0a4f63c0 storage.FileType",
  "storage.fileUnknown": "aa963b05 storage.FileType",
  "stories.allStories":
    "6efc5e81 stories.AllStories flags:# has_more:flags.0?true count:int state:string peer_stories:Vector<PeerStories> chats:Vector<Chat> users:Vector<User> stealth_mode:StoriesStealthMode",
  "stories.peerStories":
    "cae68768 stories.PeerStories stories:PeerStories chats:Vector<Chat> users:Vector<User>",
  "stories.stories":
    "63c3dd0a stories.Stories flags:# count:int stories:Vector<StoryItem> pinned_to_top:flags.0?Vector<int> chats:Vector<Chat> users:Vector<User>",
  storiesStealthMode:
    "712e27fd StoriesStealthMode flags:# active_until_date:flags.0?int cooldown_until_date:flags.1?int",
  storyFwdHeader:
    "b826e150 StoryFwdHeader flags:# modified:flags.3?true from:flags.0?Peer from_name:flags.1?string story_id:flags.2?int",
  storyItem:
    "16a4b93c StoryItem flags:# pinned:flags.5?true public:flags.7?true close_friends:flags.8?true min:flags.9?true noforwards:flags.10?true edited:flags.11?true contacts:flags.12?true selected_contacts:flags.13?true out:flags.16?true id:int date:int from_id:flags.18?Peer fwd_from:flags.17?StoryFwdHeader expire_date:int caption:flags.0?string entities:flags.1?Vector<MessageEntity> media:MessageMedia media_areas:flags.14?Vector<MediaArea> privacy:flags.2?Vector<PrivacyRule> views:flags.3?StoryViews sent_reaction:flags.15?Reaction albums:flags.19?Vector<int> music:flags.20?Document",
  storyItemDeleted: "51e6ee4f StoryItem id:int",
  storyItemSkipped:
    "ffadc913 StoryItem flags:# close_friends:flags.8?true live:flags.9?true id:int date:int expire_date:int",
  storyViews:
    "8d595cd6 StoryViews flags:# has_viewers:flags.1?true views_count:int forwards_count:flags.2?int reactions:flags.3?Vector<ReactionCount> reactions_count:flags.4?int recent_viewers:flags.0?Vector<long>",
  suggestedPost:
    "0e8e37e5 SuggestedPost flags:# accepted:flags.1?true rejected:flags.2?true price:flags.3?StarsAmount schedule_date:flags.0?int",
  textAnchor: "35553762 RichText text:RichText name:string",
  textAutoEmail: "c556a45d RichText text:RichText",
  textAutoPhone: "24c26789 RichText text:RichText",
  textAutoUrl: "ac6a83aa RichText text:RichText",
  textBankCard: "b956812d RichText text:RichText",
  textBold: "6724abc4 RichText text:RichText",
  textBotCommand: "02ff29d3 RichText text:RichText",
  textCashtag: "7b9e1801 RichText text:RichText",
  textConcat: "7e6260d7 RichText texts:Vector<RichText>",
  textCustomEmoji: "a26156c0 RichText document_id:long alt:string",
  textDate:
    "a5b45e2b RichText flags:# relative:flags.0?true short_time:flags.1?true long_time:flags.2?true short_date:flags.3?true long_date:flags.4?true day_of_week:flags.5?true text:RichText date:int",
  textEmail: "de5a0dd6 RichText text:RichText email:string",
  textEmpty: "dc3d824f RichText",
  textFixed: "6c3f19b9 RichText text:RichText",
  textHashtag: "519524ea RichText text:RichText",
  textImage: "081ccf4f RichText document_id:long w:int h:int",
  textItalic: "d912a59c RichText text:RichText",
  textMarked: "034b8621 RichText text:RichText",
  textMath: "9d2eac97 RichText source:string",
  textMention: "cd24cf44 RichText text:RichText",
  textMentionName: "01a9fbfc RichText text:RichText user_id:long",
  textPhone: "1ccb966a RichText text:RichText phone:string",
  textPlain: "744694e0 RichText text:string",
  textSpoiler: "4c2a5d62 RichText text:RichText",
  textStrike: "9bf8bb95 RichText text:RichText",
  textSubscript: "ed6a8504 RichText text:RichText",
  textSuperscript: "c7fb5e01 RichText text:RichText",
  textUnderline: "c12622c4 RichText text:RichText",
  textUrl: "3c2884c1 RichText text:RichText url:string webpage_id:long",
  textWithEntities: "751f3146 TextWithEntities text:string entities:Vector<MessageEntity>",
  themeSettings:
    "fa58b6d4 ThemeSettings flags:# message_colors_animated:flags.2?true base_theme:BaseTheme accent_color:int outbox_accent_color:flags.3?int message_colors:flags.0?Vector<int> wallpaper:flags.1?WallPaper",
  todoCompletion: "221bb5e4 TodoCompletion id:int completed_by:Peer date:int",
  todoItem: "cba9a52f TodoItem id:int title:TextWithEntities",
  todoList:
    "49b92a26 TodoList flags:# others_can_append:flags.0?true others_can_complete:flags.1?true title:TextWithEntities list:Vector<TodoItem>",
  true: "3fedd339 True",
  updateChannel: "635b4c09 Update channel_id:long",
  updateChannelReadMessagesContents:
    "25f324f7 Update flags:# channel_id:long top_msg_id:flags.0?int saved_peer_id:flags.1?Peer messages:Vector<int>",
  updateChannelTooLong: "108d941f Update flags:# channel_id:long pts:flags.0?int",
  updateChannelUserTyping:
    "8c88c923 Update flags:# channel_id:long top_msg_id:flags.0?int from_id:Peer action:SendMessageAction",
  updateChatDefaultBannedRights:
    "54c01850 Update peer:Peer default_banned_rights:ChatBannedRights version:int",
  updateChatParticipants: "07761198 Update participants:ChatParticipants",
  updateChatUserTyping: "83487af0 Update chat_id:long from_id:Peer action:SendMessageAction",
  updateDeleteChannelMessages: "c32d5b12 Update channel_id:long messages:Vector<int> pts:int pts_count:int",
  updateDeleteMessages: "a20db0e5 Update messages:Vector<int> pts:int pts_count:int",
  updateDeleteScheduledMessages:
    "f2a71983 Update flags:# peer:Peer messages:Vector<int> sent_messages:flags.0?Vector<int>",
  updateDialogFilter: "26ffde7d Update flags:# id:int filter:flags.0?DialogFilter",
  updateDialogFilterOrder: "a5d72105 Update order:Vector<int>",
  updateDialogUnreadMark:
    "b658f23e Update flags:# unread:flags.0?true peer:DialogPeer saved_peer_id:flags.1?Peer",
  updateDraftMessage:
    "edfc111e Update flags:# peer:Peer top_msg_id:flags.0?int saved_peer_id:flags.1?Peer draft:DraftMessage",
  updateEditChannelMessage: "1b3f4df7 Update message:Message pts:int pts_count:int",
  updateEditMessage: "e40370a3 Update message:Message pts:int pts_count:int",
  updateEncryptedChatTyping: "1710f156 Update chat_id:int",
  updateEncryptedMessagesRead: "38fe25b7 Update chat_id:int max_date:int date:int",
  updateEncryption: "b4a2e88d Update chat:EncryptedChat date:int",
  updateFolderPeers: "19360dc0 Update folder_peers:Vector<FolderPeer> pts:int pts_count:int",
  updateMessageID: "4e90bfd6 Update id:int random_id:long",
  updateMessagePoll:
    "d64c522b Update flags:# peer:flags.1?Peer msg_id:flags.1?int top_msg_id:flags.2?int poll_id:long poll:flags.0?Poll results:PollResults",
  updateMessageReactions:
    "1e297bfa Update flags:# peer:Peer msg_id:int top_msg_id:flags.0?int saved_peer_id:flags.1?Peer reactions:MessageReactions",
  updateNewChannelMessage: "62ba04d9 Update message:Message pts:int pts_count:int",
  updateNewEncryptedMessage: "12bcbd9a Update message:EncryptedMessage qts:int",
  updateNewMessage: "1f2b0afd Update message:Message pts:int pts_count:int",
  updateNewScheduledMessage: "39a51dfb Update message:Message",
  updateNotifySettings: "bec268ef Update peer:NotifyPeer notify_settings:PeerNotifySettings",
  updatePeerBlocked:
    "ebe07752 Update flags:# blocked:flags.0?true blocked_my_stories_from:flags.1?true peer_id:Peer",
  updatePeerHistoryTTL: "bb9bb9a5 Update flags:# peer:Peer ttl_period:flags.0?int",
  updatePeerSettings: "6a7e7366 Update peer:Peer settings:PeerSettings",
  updatePhoneCall: "ab0f6b1e Update phone_call:PhoneCall",
  updatePhoneCallSignalingData: "2661bf09 Update phone_call_id:long data:bytes",
  updatePinnedChannelMessages:
    "5bb98608 Update flags:# pinned:flags.0?true channel_id:long messages:Vector<int> pts:int pts_count:int",
  updatePinnedDialogs: "fa0f3ca2 Update flags:# folder_id:flags.1?int order:flags.0?Vector<DialogPeer>",
  updatePinnedForumTopic: "683b2c52 Update flags:# pinned:flags.0?true peer:Peer topic_id:int",
  updatePinnedMessages:
    "ed85eab5 Update flags:# pinned:flags.0?true peer:Peer messages:Vector<int> pts:int pts_count:int",
  updatePrivacy: "ee3b272a Update key:PrivacyKey rules:Vector<PrivacyRule>",
  updateReadChannelDiscussionInbox:
    "d6b19546 Update flags:# channel_id:long top_msg_id:int read_max_id:int broadcast_id:flags.0?long broadcast_post:flags.0?int",
  updateReadChannelInbox:
    "922e6e10 Update flags:# folder_id:flags.0?int channel_id:long max_id:int still_unread_count:int pts:int",
  updateReadChannelOutbox: "b75f99a9 Update channel_id:long max_id:int",
  updateReadHistoryInbox:
    "9e84bc99 Update flags:# folder_id:flags.0?int peer:Peer top_msg_id:flags.1?int max_id:int still_unread_count:int pts:int pts_count:int",
  updateReadHistoryOutbox: "2f2f21bf Update peer:Peer max_id:int pts:int pts_count:int",
  updateReadMessagesContents:
    "f8227181 Update flags:# messages:Vector<int> pts:int pts_count:int date:flags.0?int",
  updateShortSentMessage:
    "9015e101 Updates flags:# out:flags.1?true id:int pts:int pts_count:int date:int media:flags.9?MessageMedia entities:flags.7?Vector<MessageEntity> ttl_period:flags.25?int",
  updateStickerSets: "31c24808 Update flags:# masks:flags.0?true emojis:flags.1?true",
  updateStickerSetsOrder: "0bb2d201 Update flags:# masks:flags.0?true emojis:flags.1?true order:Vector<long>",
  updateStory: "75b3b798 Update peer:Peer story:StoryItem",
  updateUser: "20529438 Update user_id:long",
  updateUserStatus: "e5bdf8de Update user_id:long status:UserStatus",
  updateUserTyping: "2a17bf5c Update flags:# user_id:long top_msg_id:flags.0?int action:SendMessageAction",
  updates: "74ae4240 Updates updates:Vector<Update> users:Vector<User> chats:Vector<Chat> date:int seq:int",
  "updates.channelDifference":
    "2064674e updates.ChannelDifference flags:# final:flags.0?true pts:int timeout:flags.1?int new_messages:Vector<Message> other_updates:Vector<Update> chats:Vector<Chat> users:Vector<User>",
  "updates.channelDifferenceEmpty":
    "3e11affb updates.ChannelDifference flags:# final:flags.0?true pts:int timeout:flags.1?int",
  "updates.channelDifferenceTooLong":
    "a4bcc6fe updates.ChannelDifference flags:# final:flags.0?true timeout:flags.1?int dialog:Dialog messages:Vector<Message> chats:Vector<Chat> users:Vector<User>",
  "updates.difference":
    "00f49ca0 updates.Difference new_messages:Vector<Message> new_encrypted_messages:Vector<EncryptedMessage> other_updates:Vector<Update> chats:Vector<Chat> users:Vector<User> state:updates.State",
  "updates.differenceEmpty": "5d75a138 updates.Difference date:int seq:int",
  "updates.differenceSlice":
    "a8fb1981 updates.Difference new_messages:Vector<Message> new_encrypted_messages:Vector<EncryptedMessage> other_updates:Vector<Update> chats:Vector<Chat> users:Vector<User> intermediate_state:updates.State",
  "updates.state": "a56c2a3e updates.State pts:int qts:int date:int seq:int unread_count:int",
  updatesTooLong: "e317af7e Updates",
  "upload.file": "096a18d5 upload.File type:storage.FileType mtime:int bytes:bytes",
  "upload.webFile":
    "21e753bc upload.WebFile size:int mime_type:string file_type:storage.FileType mtime:int bytes:bytes",
  user: "31774388 User flags:# self:flags.10?true contact:flags.11?true mutual_contact:flags.12?true deleted:flags.13?true bot:flags.14?true bot_chat_history:flags.15?true bot_nochats:flags.16?true verified:flags.17?true restricted:flags.18?true min:flags.20?true bot_inline_geo:flags.21?true support:flags.23?true scam:flags.24?true apply_min_photo:flags.25?true fake:flags.26?true bot_attach_menu:flags.27?true premium:flags.28?true attach_menu_enabled:flags.29?true flags2:# bot_can_edit:flags2.1?true close_friend:flags2.2?true stories_hidden:flags2.3?true stories_unavailable:flags2.4?true contact_require_premium:flags2.10?true bot_business:flags2.11?true bot_has_main_app:flags2.13?true bot_forum_view:flags2.16?true bot_forum_can_manage_topics:flags2.17?true bot_can_manage_bots:flags2.18?true bot_guestchat:flags2.19?true bot_guard:flags2.20?true id:long access_hash:flags.0?long first_name:flags.1?string last_name:flags.2?string username:flags.3?string phone:flags.4?string photo:flags.5?UserProfilePhoto status:flags.6?UserStatus bot_info_version:flags.14?int restriction_reason:flags.18?Vector<RestrictionReason> bot_inline_placeholder:flags.19?string lang_code:flags.22?string emoji_status:flags.30?EmojiStatus usernames:flags2.0?Vector<Username> stories_max_id:flags2.5?RecentStory color:flags2.8?PeerColor profile_color:flags2.9?PeerColor bot_active_users:flags2.12?int bot_verification_icon:flags2.14?long send_paid_messages_stars:flags2.15?long",
  userEmpty: "d3bc4b7a User id:long",
  userFull:
    "06cbe645 UserFull flags:# blocked:flags.0?true phone_calls_available:flags.4?true phone_calls_private:flags.5?true can_pin_message:flags.7?true has_scheduled:flags.12?true video_calls_available:flags.13?true voice_messages_forbidden:flags.20?true translations_disabled:flags.23?true stories_pinned_available:flags.26?true blocked_my_stories_from:flags.27?true wallpaper_overridden:flags.28?true contact_require_premium:flags.29?true read_dates_private:flags.30?true flags2:# sponsored_enabled:flags2.7?true can_view_revenue:flags2.9?true bot_can_manage_emoji_status:flags2.10?true display_gifts_button:flags2.16?true noforwards_my_enabled:flags2.23?true noforwards_peer_enabled:flags2.24?true unofficial_security_risk:flags2.26?true id:long about:flags.1?string settings:PeerSettings personal_photo:flags.21?Photo profile_photo:flags.2?Photo fallback_photo:flags.22?Photo notify_settings:PeerNotifySettings bot_info:flags.3?BotInfo pinned_msg_id:flags.6?int common_chats_count:int folder_id:flags.11?int ttl_period:flags.14?int theme:flags.15?ChatTheme private_forward_name:flags.16?string bot_group_admin_rights:flags.17?ChatAdminRights bot_broadcast_admin_rights:flags.18?ChatAdminRights wallpaper:flags.24?WallPaper stories:flags.25?PeerStories business_work_hours:flags2.0?BusinessWorkHours business_location:flags2.1?BusinessLocation business_greeting_message:flags2.2?BusinessGreetingMessage business_away_message:flags2.3?BusinessAwayMessage business_intro:flags2.4?BusinessIntro birthday:flags2.5?Birthday personal_channel_id:flags2.6?long personal_channel_message:flags2.6?int stargifts_count:flags2.8?int starref_program:flags2.11?StarRefProgram bot_verification:flags2.12?BotVerification send_paid_messages_stars:flags2.14?long disallowed_gifts:flags2.15?DisallowedGiftsSettings stars_rating:flags2.17?StarsRating stars_my_pending_rating:flags2.18?StarsRating stars_my_pending_rating_date:flags2.18?int main_tab:flags2.20?ProfileTab saved_music:flags2.21?Document note:flags2.22?TextWithEntities bot_manager_id:flags2.25?long",
  userProfilePhoto:
    "82d1f706 UserProfilePhoto flags:# has_video:flags.0?true personal:flags.2?true photo_id:long stripped_thumb:flags.1?bytes dc_id:int",
  userStatusOffline: "008c703f UserStatus was_online:int",
  userStatusOnline: "edb93949 UserStatus expires:int",
  userStatusRecently: "7b197dc8 UserStatus flags:# by_me:flags.0?true",
  username: "b4073647 Username flags:# editable:flags.0?true active:flags.1?true username:string",
  "users.userFull": "3b6d152e users.UserFull full_user:UserFull chats:Vector<Chat> users:Vector<User>",
  videoSize: "de33b094 VideoSize flags:# type:string w:int h:int size:int video_start_ts:flags.0?double",
  videoSizeEmojiMarkup: "f85c413c VideoSize emoji_id:long background_colors:Vector<int>",
  videoSizeStickerMarkup:
    "0da082fe VideoSize stickerset:InputStickerSet sticker_id:long background_colors:Vector<int>",
  wallPaper:
    "a437c3ed WallPaper id:long flags:# creator:flags.0?true default:flags.1?true pattern:flags.3?true dark:flags.4?true access_hash:long slug:string document:Document settings:flags.2?WallPaperSettings",
  wallPaperNoFile:
    "e0804116 WallPaper id:long flags:# default:flags.1?true dark:flags.4?true settings:flags.2?WallPaperSettings",
  wallPaperSettings:
    "372efcd0 WallPaperSettings flags:# blur:flags.1?true motion:flags.2?true background_color:flags.0?int second_background_color:flags.4?int third_background_color:flags.5?int fourth_background_color:flags.6?int intensity:flags.3?int rotation:flags.4?int emoticon:flags.7?string",
  webDocument:
    "1c570ed1 WebDocument url:string access_hash:long size:int mime_type:string attributes:Vector<DocumentAttribute>",
  webDocumentNoProxy:
    "f9c8bcc6 WebDocument url:string size:int mime_type:string attributes:Vector<DocumentAttribute>",
  webPage:
    "e89c45b2 WebPage flags:# has_large_media:flags.13?true video_cover_photo:flags.14?true id:long url:string display_url:string hash:int type:flags.0?string site_name:flags.1?string title:flags.2?string description:flags.3?string photo:flags.4?Photo embed_url:flags.5?string embed_type:flags.5?string embed_width:flags.6?int embed_height:flags.6?int duration:flags.7?int author:flags.8?string document:flags.9?Document cached_page:flags.10?Page attributes:flags.12?Vector<WebPageAttribute>",
  webPageAttributeAiComposeTone: "7781fe18 WebPageAttribute emoji_id:long",
  webPageAttributeStarGiftAuction: "01c641c2 WebPageAttribute gift:StarGift end_date:int",
  webPageAttributeStarGiftCollection: "31cad303 WebPageAttribute icons:Vector<Document>",
  webPageAttributeStickerSet:
    "50cc03d3 WebPageAttribute flags:# emojis:flags.0?true text_color:flags.1?true stickers:Vector<Document>",
  webPageAttributeStory: "2e94c3e7 WebPageAttribute flags:# peer:Peer id:int story:flags.0?StoryItem",
  webPageAttributeTheme:
    "54b56617 WebPageAttribute flags:# documents:flags.0?Vector<Document> settings:flags.1?ThemeSettings",
  webPageAttributeUniqueStarGift: "cf6f6db8 WebPageAttribute gift:StarGift",
  webPageEmpty: "211a1788 WebPage flags:# id:long url:flags.0?string",
  webPageNotModified: "7311ca11 WebPage flags:# cached_page_views:flags.0?int",
  webPagePending: "b0d13e47 WebPage flags:# id:long url:flags.0?string date:int",
  webViewResultUrl:
    "4d22ff98 WebViewResult flags:# fullsize:flags.1?true fullscreen:flags.2?true same_origin:flags.3?true query_id:flags.0?long url:string",
} as const;

export const methods = {
  "account.checkUsername": "2714d86c Bool username:string",
  "account.getAuthorizations": "e320c158 account.Authorizations",
  "account.getNotifySettings": "12b3ad31 PeerNotifySettings peer:InputNotifyPeer",
  "account.getPassword": "548a30f5 account.Password",
  "account.getPrivacy": "dadbc950 account.PrivacyRules key:InputPrivacyKey",
  "account.resetAuthorization": "df77f3bc Bool hash:long",
  "account.saveAutoDownloadSettings":
    "76f36233 Bool flags:# low:flags.0?true high:flags.1?true settings:AutoDownloadSettings",
  "account.setAuthorizationTTL": "bf899aa0 Bool authorization_ttl_days:int",
  "account.setPrivacy": "c9f81ce8 account.PrivacyRules key:InputPrivacyKey rules:Vector<InputPrivacyRule>",
  "account.updateBirthday": "cc6e0c11 Bool flags:# birthday:flags.0?Birthday",
  "account.updateColor": "684d214e Bool flags:# for_profile:flags.1?true color:flags.2?PeerColor",
  "account.updateEmojiStatus": "fbd3de6b Bool emoji_status:EmojiStatus",
  "account.updateNotifySettings": "84be5b93 Bool peer:InputNotifyPeer settings:InputPeerNotifySettings",
  "account.updateProfile":
    "78515775 User flags:# first_name:flags.0?string last_name:flags.1?string about:flags.2?string",
  "account.updateStatus": "6628562c Bool offline:Bool",
  "account.updateUsername": "3e0bdd7c User username:string",
  "auth.logOut": "3e72ba19 auth.LoggedOut",
  "auth.resetAuthorizations": "9fab0d1a Bool",
  "channels.checkUsername": "10e6bd2c Bool channel:InputChannel username:string",
  "channels.createChannel":
    "91006707 Updates flags:# broadcast:flags.0?true megagroup:flags.1?true for_import:flags.3?true forum:flags.5?true title:string about:string geo_point:flags.2?InputGeoPoint address:flags.2?string ttl_period:flags.4?int",
  "channels.deleteMessages": "84c1fd4e messages.AffectedMessages channel:InputChannel id:Vector<int>",
  "channels.deleteParticipantHistory":
    "367544db messages.AffectedHistory channel:InputChannel participant:InputPeer",
  "channels.editAdmin":
    "9a98ad68 Updates flags:# channel:InputChannel user_id:InputUser admin_rights:ChatAdminRights rank:flags.0?string",
  "channels.editBanned":
    "96e6cd81 Updates channel:InputChannel participant:InputPeer banned_rights:ChatBannedRights",
  "channels.editPhoto": "f12e57c9 Updates channel:InputChannel photo:InputChatPhoto",
  "channels.editTitle": "566decd0 Updates channel:InputChannel title:string",
  "channels.exportMessageLink":
    "e63fadeb ExportedMessageLink flags:# grouped:flags.0?true thread:flags.1?true channel:InputChannel id:int",
  "channels.getAdminLog":
    "33ddf480 channels.AdminLogResults flags:# channel:InputChannel q:string events_filter:flags.0?ChannelAdminLogEventsFilter admins:flags.1?Vector<InputUser> max_id:long min_id:long limit:int",
  "channels.getAdminedPublicChannels":
    "f8b036af messages.Chats flags:# by_location:flags.0?true check_limit:flags.1?true for_personal:flags.2?true",
  "channels.getChannels": "0a7f6bbb messages.Chats id:Vector<InputChannel>",
  "channels.getFullChannel": "08736a09 messages.ChatFull channel:InputChannel",
  "channels.getMessages": "ad8c9a23 messages.Messages channel:InputChannel id:Vector<InputMessage>",
  "channels.getParticipant":
    "a0ab6cc6 channels.ChannelParticipant channel:InputChannel participant:InputPeer",
  "channels.getParticipants":
    "77ced9d0 channels.ChannelParticipants channel:InputChannel filter:ChannelParticipantsFilter offset:int limit:int hash:long",
  "channels.getSendAs":
    "e785a43f channels.SendAsPeers flags:# for_paid_reactions:flags.0?true for_live_stories:flags.1?true peer:InputPeer",
  "channels.inviteToChannel": "c9e33d54 messages.InvitedUsers channel:InputChannel users:Vector<InputUser>",
  "channels.joinChannel": "7f6a1e22 messages.ChatInviteJoinResult channel:InputChannel",
  "channels.leaveChannel": "f836aa95 Updates channel:InputChannel",
  "channels.readHistory": "cc104937 Bool channel:InputChannel max_id:int",
  "channels.readMessageContents": "eab5dc38 Bool channel:InputChannel id:Vector<int>",
  "channels.toggleJoinRequest":
    "0ecc2618 Updates flags:# apply_to_invites:flags.1?true channel:InputChannel enabled:Bool guard_bot:flags.0?InputUser",
  "channels.toggleJoinToSend": "e4cb9580 Updates channel:InputChannel enabled:Bool",
  "channels.togglePreHistoryHidden": "eabbb94c Updates channel:InputChannel enabled:Bool",
  "channels.toggleSlowMode": "edd49ef0 Updates channel:InputChannel seconds:int",
  "channels.updateUsername": "3514b3de Bool channel:InputChannel username:string",
  "contacts.addContact":
    "d9ba2e54 Updates flags:# add_phone_privacy_exception:flags.0?true id:InputUser first_name:string last_name:string phone:string note:flags.1?TextWithEntities",
  "contacts.block": "2e2e8734 Bool flags:# my_stories_from:flags.0?true id:InputPeer",
  "contacts.deleteContacts": "096a0e00 Updates id:Vector<InputUser>",
  "contacts.exportContactToken": "f8654027 ExportedContactToken",
  "contacts.getBirthdays": "daeda864 contacts.ContactBirthdays",
  "contacts.getBlocked":
    "9a868f80 contacts.Blocked flags:# my_stories_from:flags.0?true offset:int limit:int",
  "contacts.getContacts": "5dd69e12 contacts.Contacts hash:long",
  "contacts.getStatuses": "c4a353ee Vector<ContactStatus>",
  "contacts.getTopPeers":
    "973478b6 contacts.TopPeers flags:# correspondents:flags.0?true bots_pm:flags.1?true bots_inline:flags.2?true phone_calls:flags.3?true forward_users:flags.4?true forward_chats:flags.5?true groups:flags.10?true channels:flags.15?true bots_app:flags.16?true bots_guestchat:flags.17?true offset:int limit:int hash:long",
  "contacts.importContactToken": "13005788 User token:string",
  "contacts.importContacts": "2c800be5 contacts.ImportedContacts contacts:Vector<InputContact>",
  "contacts.resolvePhone": "8af94344 contacts.ResolvedPeer phone:string",
  "contacts.resolveUsername": "725afbbc contacts.ResolvedPeer flags:# username:string referer:flags.0?string",
  "contacts.search":
    "05f58d0f contacts.Found flags:# broadcasts:flags.0?true bots:flags.1?true q:string limit:int",
  "contacts.unblock": "b550d328 Bool flags:# my_stories_from:flags.0?true id:InputPeer",
  "folders.editPeerFolders": "6847d0ab Updates folder_peers:Vector<InputFolderPeer>",
  "help.getAppConfig": "61e3f854 help.AppConfig hash:int",
  "help.getConfig": "c4f9186b Config",
  "help.getDeepLinkInfo": "3fedc75f help.DeepLinkInfo path:string",
  "help.getPeerColors": "da80f42f help.PeerColors hash:int",
  "help.getPeerProfileColors": "abcfa9fd help.PeerColors hash:int",
  "help.getPromoData": "c0977421 help.PromoData",
  "help.getTermsOfServiceUpdate": "2ca51fd1 help.TermsOfServiceUpdate",
  initConnection:
    "c1cd5ea9 X flags:# api_id:int device_model:string system_version:string app_version:string system_lang_code:string lang_pack:string lang_code:string proxy:flags.0?InputClientProxy params:flags.1?JSONValue query:!X",
  invokeAfterMsg: "cb9f372d X msg_id:long query:!X",
  invokeAfterMsgs: "3dc4b4f0 X msg_ids:Vector<long> query:!X",
  invokeWithLayer: "da9b0d0d X layer:int query:!X",
  invokeWithoutUpdates: "bf9459b7 X query:!X",
  "langpack.getDifference": "cd984aa5 LangPackDifference lang_pack:string lang_code:string from_version:int",
  "langpack.getLangPack": "f2f2330a LangPackDifference lang_pack:string lang_code:string",
  "langpack.getLanguage": "6a596502 LangPackLanguage lang_pack:string lang_code:string",
  "langpack.getLanguages": "42c6978f Vector<LangPackLanguage> lang_pack:string",
  "langpack.getStrings":
    "efea3803 Vector<LangPackString> lang_pack:string lang_code:string keys:Vector<string>",
  "messages.acceptEncryption":
    "3dbc0415 EncryptedChat peer:InputEncryptedChat g_b:bytes key_fingerprint:long",
  "messages.addChatUser": "cbc6d107 messages.InvitedUsers chat_id:long user_id:InputUser fwd_limit:int",
  "messages.appendTodoList": "21a61057 Updates peer:InputPeer msg_id:int list:Vector<TodoItem>",
  "messages.checkChatInvite": "3eadb1bb ChatInvite hash:string",
  "messages.createForumTopic":
    "2f98c3d5 Updates flags:# title_missing:flags.4?true peer:InputPeer title:string icon_color:flags.0?int icon_emoji_id:flags.3?long random_id:long send_as:flags.2?InputPeer",
  "messages.deleteChatUser":
    "a2185cab Updates flags:# revoke_history:flags.0?true chat_id:long user_id:InputUser",
  "messages.deleteHistory":
    "b08f922a messages.AffectedHistory flags:# just_clear:flags.0?true revoke:flags.1?true peer:InputPeer max_id:int min_date:flags.2?int max_date:flags.3?int",
  "messages.deleteMessages": "e58e95d2 messages.AffectedMessages flags:# revoke:flags.0?true id:Vector<int>",
  "messages.deleteScheduledMessages": "59ae2b16 Updates peer:InputPeer id:Vector<int>",
  "messages.discardEncryption": "f393aea0 Bool flags:# delete_history:flags.0?true chat_id:int",
  "messages.editChatAbout": "def60797 Bool peer:InputPeer about:string",
  "messages.editChatDefaultBannedRights": "a5866b41 Updates peer:InputPeer banned_rights:ChatBannedRights",
  "messages.editChatPhoto": "35ddd674 Updates chat_id:long photo:InputChatPhoto",
  "messages.editChatTitle": "73783ffd Updates chat_id:long title:string",
  "messages.editForumTopic":
    "cecc1134 Updates flags:# peer:InputPeer topic_id:int title:flags.0?string icon_emoji_id:flags.1?long closed:flags.2?Bool hidden:flags.3?Bool",
  "messages.editMessage":
    "b106e66c Updates flags:# no_webpage:flags.1?true invert_media:flags.16?true peer:InputPeer id:int message:flags.11?string media:flags.14?InputMedia reply_markup:flags.2?ReplyMarkup entities:flags.3?Vector<MessageEntity> schedule_date:flags.15?int schedule_repeat_period:flags.18?int quick_reply_shortcut_id:flags.17?int rich_message:flags.23?InputRichMessage",
  "messages.exportChatInvite":
    "a455de90 ExportedChatInvite flags:# legacy_revoke_permanent:flags.2?true request_needed:flags.3?true peer:InputPeer expire_date:flags.0?int usage_limit:flags.1?int title:flags.4?string subscription_pricing:flags.5?StarsSubscriptionPricing",
  "messages.forwardMessages":
    "13704a7c Updates flags:# silent:flags.5?true background:flags.6?true with_my_score:flags.8?true drop_author:flags.11?true drop_media_captions:flags.12?true noforwards:flags.14?true allow_paid_floodskip:flags.19?true from_peer:InputPeer id:Vector<int> random_id:Vector<long> to_peer:InputPeer top_msg_id:flags.9?int reply_to:flags.22?InputReplyTo schedule_date:flags.10?int schedule_repeat_period:flags.24?int send_as:flags.13?InputPeer quick_reply_shortcut:flags.17?InputQuickReplyShortcut effect:flags.18?long video_timestamp:flags.20?int allow_paid_stars:flags.21?long suggested_post:flags.23?SuggestedPost",
  "messages.getAllDrafts": "6a3f8d65 Updates",
  "messages.getAllStickers": "b8a0a1a8 messages.AllStickers hash:long",
  "messages.getAttachMenuBots": "16fcc2cb AttachMenuBots hash:long",
  "messages.getAvailableReactions": "18dea0ac messages.AvailableReactions hash:int",
  "messages.getBotApp": "34fdc5c3 messages.BotApp app:InputBotApp hash:long",
  "messages.getBotCallbackAnswer":
    "9342ca07 messages.BotCallbackAnswer flags:# game:flags.1?true peer:InputPeer msg_id:int data:flags.0?bytes password:flags.2?InputCheckPasswordSRP",
  "messages.getChats": "49e9528f messages.Chats id:Vector<long>",
  "messages.getCustomEmojiDocuments": "d9ab0f54 Vector<Document> document_id:Vector<long>",
  "messages.getDefaultHistoryTTL": "658b7188 DefaultHistoryTTL",
  "messages.getDhConfig": "26cf8950 messages.DhConfig version:int random_length:int",
  "messages.getDialogFilters": "efd48c89 messages.DialogFilters",
  "messages.getDialogUnreadMarks": "21202222 Vector<DialogPeer> flags:# parent_peer:flags.0?InputPeer",
  "messages.getDialogs":
    "a0f4cb4f messages.Dialogs flags:# exclude_pinned:flags.0?true folder_id:flags.1?int offset_date:int offset_id:int offset_peer:InputPeer limit:int hash:long",
  "messages.getDiscussionMessage": "446972fd messages.DiscussionMessage peer:InputPeer msg_id:int",
  "messages.getEmojiStickers": "fbfca18f messages.AllStickers hash:long",
  "messages.getForumTopics":
    "3ba47bff messages.ForumTopics flags:# peer:InputPeer q:flags.0?string offset_date:int offset_id:int offset_topic:int limit:int",
  "messages.getForumTopicsByID": "af0a4a08 messages.ForumTopics peer:InputPeer topics:Vector<int>",
  "messages.getFullChat": "aeb00b34 messages.ChatFull chat_id:long",
  "messages.getFutureChatCreatorAfterLeave": "3b7d0ea6 User peer:InputPeer",
  "messages.getHistory":
    "4423e6c5 messages.Messages peer:InputPeer offset_id:int offset_date:int add_offset:int limit:int max_id:int min_id:int hash:long",
  "messages.getMessageReactionsList":
    "461b3f48 messages.MessageReactionsList flags:# peer:InputPeer id:int reaction:flags.0?Reaction offset:flags.1?string limit:int",
  "messages.getMessages": "63c66506 messages.Messages id:Vector<InputMessage>",
  "messages.getMessagesReactions": "8bba90e6 Updates peer:InputPeer id:Vector<int>",
  "messages.getMessagesViews": "5784d3e1 messages.MessageViews peer:InputPeer id:Vector<int> increment:Bool",
  "messages.getPeerDialogs": "e470bcfd messages.PeerDialogs peers:Vector<InputDialogPeer>",
  "messages.getPeerSettings": "efd9a6a2 messages.PeerSettings peer:InputPeer",
  "messages.getPinnedDialogs": "d6b94df2 messages.PeerDialogs folder_id:int",
  "messages.getPinnedSavedDialogs": "d63d94e0 messages.SavedDialogs",
  "messages.getPollResults": "eda3e33b Updates peer:InputPeer msg_id:int poll_hash:long",
  "messages.getPollVotes":
    "b86e380e messages.VotesList flags:# peer:InputPeer id:int option:flags.0?bytes offset:flags.1?string limit:int",
  "messages.getRecentStickers": "9da9403b messages.RecentStickers flags:# attached:flags.0?true hash:long",
  "messages.getReplies":
    "22ddd30c messages.Messages peer:InputPeer msg_id:int offset_id:int offset_date:int add_offset:int limit:int max_id:int min_id:int hash:long",
  "messages.getRichMessage": "501569cf messages.Messages peer:InputPeer id:int",
  "messages.getSavedDialogs":
    "1e91fc99 messages.SavedDialogs flags:# exclude_pinned:flags.0?true parent_peer:flags.1?InputPeer offset_date:int offset_id:int offset_peer:InputPeer limit:int hash:long",
  "messages.getScheduledHistory": "f516760b messages.Messages peer:InputPeer hash:long",
  "messages.getScheduledMessages": "bdbb0464 messages.Messages peer:InputPeer id:Vector<int>",
  "messages.getSearchCounters":
    "1bbcf300 Vector<messages.SearchCounter> flags:# peer:InputPeer saved_peer_id:flags.2?InputPeer top_msg_id:flags.0?int filters:Vector<MessagesFilter>",
  "messages.getStickerSet": "c8a0ec74 messages.StickerSet stickerset:InputStickerSet hash:int",
  "messages.getWebPagePreview":
    "570d6f6f messages.WebPagePreview flags:# message:string entities:flags.3?Vector<MessageEntity>",
  "messages.importChatInvite": "de91436e messages.ChatInviteJoinResult hash:string",
  "messages.installStickerSet":
    "c78fe460 messages.StickerSetInstallResult stickerset:InputStickerSet archived:Bool",
  "messages.markDialogUnread":
    "8c5006f8 Bool flags:# unread:flags.0?true parent_peer:flags.1?InputPeer peer:InputDialogPeer",
  "messages.prolongWebView":
    "b0d81a83 Bool flags:# silent:flags.5?true peer:InputPeer bot:InputUser query_id:long reply_to:flags.0?InputReplyTo send_as:flags.13?InputPeer",
  "messages.readDiscussion": "f731a9f4 Bool peer:InputPeer msg_id:int read_max_id:int",
  "messages.readEncryptedHistory": "7f4b690a Bool peer:InputEncryptedChat max_date:int",
  "messages.readHistory": "0e306d3a messages.AffectedMessages peer:InputPeer max_id:int",
  "messages.readMessageContents": "36a73f77 messages.AffectedMessages id:Vector<int>",
  "messages.receivedQueue": "55a5bb66 Vector<long> max_qts:int",
  "messages.reorderPinnedDialogs":
    "3b1adf37 Bool flags:# force:flags.0?true folder_id:int order:Vector<InputDialogPeer>",
  "messages.reorderStickerSets":
    "78337739 Bool flags:# masks:flags.0?true emojis:flags.1?true order:Vector<long>",
  "messages.report": "fc78af9b ReportResult peer:InputPeer id:Vector<int> option:bytes message:string",
  "messages.reportSpam": "cf1592db Bool peer:InputPeer",
  "messages.requestAppWebView":
    "53618bce WebViewResult flags:# write_allowed:flags.0?true compact:flags.7?true fullscreen:flags.8?true peer:InputPeer app:InputBotApp start_param:flags.1?string theme_params:flags.2?DataJSON platform:string",
  "messages.requestEncryption": "f64daf43 EncryptedChat user_id:InputUser random_id:int g_a:bytes",
  "messages.requestMainWebView":
    "c9e01e7b WebViewResult flags:# compact:flags.7?true fullscreen:flags.8?true peer:InputPeer bot:InputUser start_param:flags.1?string theme_params:flags.0?DataJSON platform:string",
  "messages.requestSimpleWebView":
    "413a3e73 WebViewResult flags:# from_switch_webview:flags.1?true from_side_menu:flags.2?true compact:flags.7?true fullscreen:flags.8?true bot:InputUser url:flags.3?string start_param:flags.4?string theme_params:flags.0?DataJSON platform:string",
  "messages.requestWebView":
    "269dc2c1 WebViewResult flags:# from_bot_menu:flags.4?true silent:flags.5?true compact:flags.7?true fullscreen:flags.8?true peer:InputPeer bot:InputUser url:flags.1?string start_param:flags.3?string theme_params:flags.2?DataJSON platform:string reply_to:flags.0?InputReplyTo send_as:flags.13?InputPeer",
  "messages.saveDefaultSendAs": "ccfddf96 Bool peer:InputPeer send_as:InputPeer",
  "messages.saveDraft":
    "ad0fa15c Bool flags:# no_webpage:flags.1?true invert_media:flags.6?true reply_to:flags.4?InputReplyTo peer:InputPeer message:string entities:flags.3?Vector<MessageEntity> media:flags.5?InputMedia effect:flags.7?long suggested_post:flags.8?SuggestedPost rich_message:flags.9?InputRichMessage",
  "messages.search":
    "29ee847a messages.Messages flags:# peer:InputPeer q:string from_id:flags.0?InputPeer saved_peer_id:flags.2?InputPeer saved_reaction:flags.3?Vector<Reaction> top_msg_id:flags.1?int filter:MessagesFilter min_date:int max_date:int offset_id:int add_offset:int limit:int max_id:int min_id:int hash:long",
  "messages.searchGlobal":
    "4bc6589a messages.Messages flags:# broadcasts_only:flags.1?true groups_only:flags.2?true users_only:flags.3?true folder_id:flags.0?int q:string filter:MessagesFilter min_date:int max_date:int offset_rate:int offset_peer:InputPeer offset_id:int limit:int",
  "messages.sendEncrypted":
    "44fa7a15 messages.SentEncryptedMessage flags:# silent:flags.0?true peer:InputEncryptedChat random_id:long data:bytes",
  "messages.sendEncryptedFile":
    "5559481d messages.SentEncryptedMessage flags:# silent:flags.0?true peer:InputEncryptedChat random_id:long data:bytes file:InputEncryptedFile",
  "messages.sendEncryptedService":
    "32d439a4 messages.SentEncryptedMessage peer:InputEncryptedChat random_id:long data:bytes",
  "messages.sendMedia":
    "0330e77f Updates flags:# silent:flags.5?true background:flags.6?true clear_draft:flags.7?true noforwards:flags.14?true update_stickersets_order:flags.15?true invert_media:flags.16?true allow_paid_floodskip:flags.19?true peer:InputPeer reply_to:flags.0?InputReplyTo media:InputMedia message:string random_id:long reply_markup:flags.2?ReplyMarkup entities:flags.3?Vector<MessageEntity> schedule_date:flags.10?int schedule_repeat_period:flags.24?int send_as:flags.13?InputPeer quick_reply_shortcut:flags.17?InputQuickReplyShortcut effect:flags.18?long allow_paid_stars:flags.21?long suggested_post:flags.22?SuggestedPost",
  "messages.sendMessage":
    "fef48f62 Updates flags:# no_webpage:flags.1?true silent:flags.5?true background:flags.6?true clear_draft:flags.7?true noforwards:flags.14?true update_stickersets_order:flags.15?true invert_media:flags.16?true allow_paid_floodskip:flags.19?true peer:InputPeer reply_to:flags.0?InputReplyTo message:string random_id:long reply_markup:flags.2?ReplyMarkup entities:flags.3?Vector<MessageEntity> schedule_date:flags.10?int schedule_repeat_period:flags.24?int send_as:flags.13?InputPeer quick_reply_shortcut:flags.17?InputQuickReplyShortcut effect:flags.18?long allow_paid_stars:flags.21?long suggested_post:flags.22?SuggestedPost rich_message:flags.23?InputRichMessage",
  "messages.sendMultiMedia":
    "1bf89d74 Updates flags:# silent:flags.5?true background:flags.6?true clear_draft:flags.7?true noforwards:flags.14?true update_stickersets_order:flags.15?true invert_media:flags.16?true allow_paid_floodskip:flags.19?true peer:InputPeer reply_to:flags.0?InputReplyTo multi_media:Vector<InputSingleMedia> schedule_date:flags.10?int send_as:flags.13?InputPeer quick_reply_shortcut:flags.17?InputQuickReplyShortcut effect:flags.18?long allow_paid_stars:flags.21?long",
  "messages.sendReaction":
    "d30d78d4 Updates flags:# big:flags.1?true add_to_recent:flags.2?true peer:InputPeer msg_id:int reaction:flags.0?Vector<Reaction>",
  "messages.sendScheduledMessages": "bd38850a Updates peer:InputPeer id:Vector<int>",
  "messages.sendVote": "10ea6184 Updates peer:InputPeer msg_id:int options:Vector<bytes>",
  "messages.sendWebViewData": "dc0242c8 Updates bot:InputUser random_id:long button_text:string data:string",
  "messages.setDefaultHistoryTTL": "9eb51445 Bool period:int",
  "messages.setEncryptedTyping": "791451ed Bool peer:InputEncryptedChat typing:Bool",
  "messages.setHistoryTTL": "b80e5fe4 Updates peer:InputPeer period:int",
  "messages.setTyping":
    "58943ee2 Bool flags:# peer:InputPeer top_msg_id:flags.0?int action:SendMessageAction",
  "messages.startBot": "e6df7378 Updates bot:InputUser peer:InputPeer random_id:long start_param:string",
  "messages.toggleDialogPin": "a731e257 Bool flags:# pinned:flags.0?true peer:InputDialogPeer",
  "messages.toggleNoForwards":
    "b2081a35 Updates flags:# peer:InputPeer enabled:Bool request_msg_id:flags.0?int",
  "messages.toggleTodoCompleted":
    "d3e03124 Updates peer:InputPeer msg_id:int completed:Vector<int> incompleted:Vector<int>",
  "messages.translateText":
    "a5eec345 messages.TranslatedText flags:# peer:flags.0?InputPeer id:flags.0?Vector<int> text:flags.1?Vector<TextWithEntities> to_lang:string tone:flags.2?string",
  "messages.uninstallStickerSet": "f96e55de Bool stickerset:InputStickerSet",
  "messages.unpinAllMessages":
    "062dd747 messages.AffectedHistory flags:# peer:InputPeer top_msg_id:flags.0?int saved_peer_id:flags.1?InputPeer",
  "messages.updateDialogFilter": "1ad4a04a Bool flags:# id:int filter:flags.0?DialogFilter",
  "messages.updateDialogFiltersOrder": "c563c1e4 Bool order:Vector<int>",
  "messages.updatePinnedForumTopic": "175df251 Updates peer:InputPeer topic_id:int pinned:Bool",
  "messages.updatePinnedMessage":
    "d2aaf7ec Updates flags:# silent:flags.0?true unpin:flags.1?true pm_oneside:flags.2?true peer:InputPeer id:int",
  "messages.uploadMedia":
    "14967978 MessageMedia flags:# business_connection_id:flags.0?string peer:InputPeer media:InputMedia",
  "phone.acceptCall": "3bd2b4a0 phone.PhoneCall peer:InputPhoneCall g_b:bytes protocol:PhoneCallProtocol",
  "phone.confirmCall":
    "2efe1722 phone.PhoneCall peer:InputPhoneCall g_a:bytes key_fingerprint:long protocol:PhoneCallProtocol",
  "phone.discardCall":
    "b2cbc1c0 Updates flags:# video:flags.0?true peer:InputPhoneCall duration:int reason:PhoneCallDiscardReason connection_id:long",
  "phone.getCallConfig": "55451fa9 DataJSON",
  "phone.receivedCall": "17d54f61 Bool peer:InputPhoneCall",
  "phone.requestCall":
    "42ff96ed phone.PhoneCall flags:# video:flags.0?true user_id:InputUser random_id:int g_a_hash:bytes protocol:PhoneCallProtocol",
  "phone.sendSignalingData": "ff7a9383 Bool peer:InputPhoneCall data:bytes",
  "phone.setCallRating":
    "59ead627 Updates flags:# user_initiative:flags.0?true peer:InputPhoneCall rating:int comment:string",
  "photos.deletePhotos": "87cf7f2f Vector<long> id:Vector<InputPhoto>",
  "photos.getUserPhotos": "91cd32a8 photos.Photos user_id:InputUser offset:int max_id:long limit:int",
  "photos.uploadProfilePhoto":
    "0388a3b5 photos.Photo flags:# fallback:flags.3?true bot:flags.5?InputUser file:flags.0?InputFile video:flags.1?InputFile video_start_ts:flags.2?double video_emoji_markup:flags.4?VideoSize",
  "stories.getAllStories":
    "eeb0d625 stories.AllStories flags:# next:flags.1?true hidden:flags.2?true state:flags.0?string",
  "stories.getPeerStories": "2c4ada50 stories.PeerStories peer:InputPeer",
  "stories.getPinnedStories": "5821a5dc stories.Stories peer:InputPeer offset_id:int limit:int",
  "stories.getStoriesByID": "5774ca74 stories.Stories peer:InputPeer id:Vector<int>",
  "stories.incrementStoryViews": "b2028afb Bool peer:InputPeer id:Vector<int>",
  "stories.readStories": "a556dac8 Vector<int> peer:InputPeer max_id:int",
  "updates.getChannelDifference":
    "03173d78 updates.ChannelDifference flags:# force:flags.0?true channel:InputChannel filter:ChannelMessagesFilter pts:int limit:int",
  "updates.getDifference":
    "19c2f763 updates.Difference flags:# pts:int pts_limit:flags.1?int pts_total_limit:flags.0?int date:int qts:int qts_limit:flags.2?int",
  "updates.getState": "edd4882a updates.State",
  "upload.getFile":
    "be5335be upload.File flags:# precise:flags.0?true cdn_supported:flags.1?true location:InputFileLocation offset:long limit:int",
  "upload.getFileHashes": "9156982a Vector<FileHash> location:InputFileLocation offset:long",
  "upload.getWebFile": "24e6818d upload.WebFile location:InputWebFileLocation offset:int limit:int",
  "upload.saveBigFilePart": "de7b673d Bool file_id:long file_part:int file_total_parts:int bytes:bytes",
  "upload.saveFilePart": "b304a621 Bool file_id:long file_part:int bytes:bytes",
  "users.getFullUser": "b60f5918 users.UserFull id:InputUser",
  "users.getUsers": "0d91a548 Vector<User> id:Vector<InputUser>",
} as const;
