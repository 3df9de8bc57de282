import type { Read } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { ServerChat } from "../world/ServerChat.ts";
import { now } from "../world/time.ts";
import { muteUpdate } from "../world/tlSorting.ts";
import type { Methods } from "./Methods.ts";

/** What Telegram tells its clients of itself, and what the user set. */
export const settings: Methods = {
  "help.getConfig": () => ({
    _: "config",
    date: now(),
    expires: now() + 3600,
    test_mode: false,
    this_dc: 2,
    dc_options: [{ _: "dcOption", id: 2, ip_address: "149.154.167.51", port: 443 }],
    dc_txt_domain_name: "telegram.example",
    chat_size_max: 200,
    megagroup_size_max: 200_000,
    forwarded_count_max: 100,
    online_update_period_ms: 210_000,
    offline_blur_timeout_ms: 5000,
    offline_idle_timeout_ms: 30_000,
    online_cloud_timeout_ms: 300_000,
    notify_cloud_delay_ms: 30_000,
    notify_default_delay_ms: 1500,
    push_chat_period_ms: 60_000,
    push_chat_limit: 2,
    edit_time_limit: 172_800,
    revoke_time_limit: 0x7fffffff,
    revoke_pm_time_limit: 0x7fffffff,
    revoke_pm_inbox: true,
    rating_e_decay: 2_419_200,
    stickers_recent_limit: 200,
    channels_read_media_period: 604_800,
    call_receive_timeout_ms: 20_000,
    call_ring_timeout_ms: 90_000,
    call_connect_timeout_ms: 30_000,
    call_packet_timeout_ms: 10_000,
    me_url_prefix: "https://t.me/",
    caption_length_max: 1024,
    message_length_max: 4096,
    webfile_dc_id: 2,
    reactions_default: { _: "reactionEmoji", emoticon: "👍" },
  }),
  "help.getAppConfig": () => ({ _: "help.appConfig", hash: 1, config: { _: "jsonObject", value: [] } }),
  "help.getPromoData": () => ({ _: "help.promoDataEmpty", expires: now() + 3600 }),
  "help.getTermsOfServiceUpdate": () => ({ _: "help.termsOfServiceUpdateEmpty", expires: now() + 3600 }),
  "account.updateStatus": (account, { offline }) => {
    account.people.get(account.me)!.isOnline = !offline;
    account.neighbours?.showPresence(account);
    return true;
  },
  "account.getNotifySettings": (account, { peer }) => {
    const place = mutedPlace(account, peer);
    if (place) return { _: "peerNotifySettings", mute_until: place.mutedUntil };
    return { _: "peerNotifySettings", ...(account.settings.notifications.get(peer._) ?? loud) };
  },
  "account.updateNotifySettings": (account, { peer, settings: { mute_until, show_previews, sound } }) => {
    const place = mutedPlace(account, peer);
    if (place) {
      place.mutedUntil = mute_until;
      if (place instanceof ServerChat) account.recordLoosely(muteUpdate(place));
    } else {
      const kept = { mute_until, show_previews, other_sound: sound };
      account.settings.notifications.set(peer._, kept);
      account.mention({
        _: "updateNotifySettings",
        peer: { _: toldScope[peer._ as keyof typeof toldScope] },
        notify_settings: { _: "peerNotifySettings", ...kept },
      });
    }
    return true;
  },
  "account.saveAutoDownloadSettings": () => true,
  "auth.logOut": () => ({ _: "auth.loggedOut" }),
};

const toldScope = {
  inputNotifyUsers: "notifyUsers",
  inputNotifyChats: "notifyChats",
  inputNotifyBroadcasts: "notifyBroadcasts",
} as const;

const loud = { mute_until: 0, show_previews: true };

/** A chat or a topic, but not all chats of one kind. */
function mutedPlace(
  account: TelegramAccount,
  peer: Read<"InputNotifyPeer">,
): { mutedUntil?: number } | undefined {
  if (peer._ === "inputNotifyPeer") return account.chatOf(peer.peer);
  if (peer._ === "inputNotifyForumTopic") return account.chatOf(peer.peer).topics.get(peer.top_msg_id);
  return undefined;
}
