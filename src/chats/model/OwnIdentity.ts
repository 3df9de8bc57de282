import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import type { CurrentUser } from "../../records/CurrentUser.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { emojiStatusId } from "../store/Person.ts";

/** Who is signed in, as the user's own profile says now; null until it is known. */
export class OwnIdentity extends ChangeNotifier {
  user: CurrentUser | null = null;
  private subscription: Disposable | null = null;

  constructor(private readonly client: Pick<TdClient, "query" | "subscribe">) {
    super();
  }

  start(): void {
    this.subscription = this.client.subscribe().listen((update) => {
      const user = update["@type"] === "updateUser" ? TdJson.obj(update, "user") : undefined;
      if (user && this.user && TdJson.integer(user, "id") === this.user.userId) this.show(user);
    });
    this.client.query({ "@type": "getMe" }).then(
      (user) => this.show(user),
      // The header goes without a name then.
      () => {},
    );
  }

  override dispose(): void {
    this.subscription?.dispose();
    super.dispose();
  }

  private show(user: TdObject): void {
    this.user = {
      userId: TdJson.integer(user, "id") ?? 0,
      name: TDParse.userName(user),
      phone: TdJson.str(user, "phone_number") ?? "",
      username: TDParse.editableUsername(user),
      photo: TDParse.smallPhoto(TdJson.obj(user, "profile_photo")),
      emojiStatusId: emojiStatusId(user),
      isPremium: TdJson.boolean(user, "is_premium") ?? false,
    };
    this.notifyListeners();
  }
}
