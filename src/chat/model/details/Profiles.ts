import { AppStrings } from "../../../l10n/AppStrings.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import type { MemberRole } from "../../../records/MemberRole.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdFileRef } from "../../../records/TdFileRef.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ChatRequests } from "../ChatRequests.ts";

/** How a user or chat looks beside what it wrote. */
export interface Profile {
  readonly name: string;
  /** False when TDLib doesn't know it and `name` is only a stand-in. */
  readonly isKnown: boolean;
  readonly photo?: TdFileRef;
  readonly isPremium: boolean;
  readonly accentColorId: number;
  readonly emojiStatusId: bigint;
}

interface Rank {
  readonly role: MemberRole;
  readonly title?: string;
}

const plain = { isPremium: false, accentColorId: -1, emojiStatusId: 0n };

/** Users and chats by id, asked for once each. Ids below 0 are chats. */
export class Profiles {
  private readonly profiles = new Map<number, Profile>();
  private readonly loading = new Map<number, Promise<Profile>>();
  private readonly ranks = new Map<number, Rank>();
  private readonly loadingRanks = new Map<number, Promise<Rank>>();

  constructor(
    private readonly chatId: number,
    private readonly requests: ChatRequests,
  ) {}

  get(id: number): Profile | undefined {
    return this.profiles.get(id);
  }

  load(id: number): Promise<Profile> {
    return once(id, this.profiles, this.loading, () => (id > 0 ? this.askUser(id) : this.askChat(id)));
  }

  /** The place of a member in this chat. */
  rank(userId: number): Rank | undefined {
    return this.ranks.get(userId);
  }

  loadRank(userId: number): Promise<Rank> {
    return once(userId, this.ranks, this.loadingRanks, () => this.askRank(userId));
  }

  private async askUser(id: number): Promise<Profile> {
    const user = await this.requests.ask({ "@type": "getUser", user_id: id });
    if (!user) {
      return { ...plain, name: AppStrings.t("chatUserFallbackName", { value1: id }), isKnown: false };
    }
    return {
      name: TDParse.userName(user),
      isKnown: true,
      photo: TDParse.smallPhoto(TdJson.obj(user, "profile_photo")),
      isPremium: TdJson.boolean(user, "is_premium") ?? false,
      accentColorId: TdJson.integer(user, "accent_color_id") ?? -1,
      emojiStatusId: emojiStatusOf(user),
    };
  }

  private async askChat(id: number): Promise<Profile> {
    const chat = await this.requests.ask({ "@type": "getChat", chat_id: id });
    const title = chat && TdJson.str(chat, "title");
    return {
      ...plain,
      name: title || telegramText("chatInfoGroupMembers"),
      isKnown: Boolean(title),
      photo: chat && TDParse.smallPhoto(TdJson.obj(chat, "photo")),
    };
  }

  private async askRank(userId: number): Promise<Rank> {
    const member = await this.requests.ask({
      "@type": "getChatMember",
      chat_id: this.chatId,
      member_id: { "@type": "messageSenderUser", user_id: userId },
    });
    const status = (member && TdJson.obj(member, "status")) ?? {};
    const title = (member && TdJson.str(member, "tag")) ?? TdJson.str(status, "custom_title");
    return { role: roleOf(status), title: title?.trim() || undefined };
  }
}

function emojiStatusOf(user: TdObject): bigint {
  const type = TdJson.obj(TdJson.obj(user, "emoji_status") ?? {}, "type") ?? {};
  return TdJson.int64(type, "custom_emoji_id") ?? 0n;
}

function roleOf(status: TdObject): MemberRole {
  switch (status["@type"]) {
    case "chatMemberStatusCreator":
      return "owner";
    case "chatMemberStatusAdministrator":
      return "admin";
    default:
      return "member";
  }
}

function once<T>(
  id: number,
  known: Map<number, T>,
  loading: Map<number, Promise<T>>,
  ask: () => Promise<T>,
): Promise<T> {
  const value = known.get(id);
  if (value !== undefined) return Promise.resolve(value);
  let answer = loading.get(id);
  if (!answer) {
    answer = ask().then((found) => {
      known.set(id, found);
      loading.delete(id);
      return found;
    });
    loading.set(id, answer);
  }
  return answer;
}
