import type { Chat, chatPermissions } from "../../../protocol/generated/td.ts";
import { ChosenSettings } from "../../base/ChosenSettings.ts";
import { type Disposable, DisposableStore } from "../../base/Disposable.ts";
import { showRefusal } from "../../components/overlay/showRefusal.ts";
import type { Account } from "../../models/Account.ts";

/** The switches of one group or channel. What was chosen goes out also when the page is closed meanwhile. */
export class GroupManagement implements Disposable {
  readonly permissions: ChosenSettings<chatPermissions>;
  readonly joinToSend: ChosenSettings<{ join_to_send_messages: boolean }>;
  readonly joinByRequest: ChosenSettings<{ join_by_request: boolean }>;
  private readonly subscriptions = new DisposableStore();

  constructor({ td, people }: Pick<Account, "td" | "people">, { id, type, permissions }: Chat) {
    this.permissions = new ChosenSettings(
      permissions,
      (next) => td.query({ "@type": "setChatPermissions", chat_id: id, permissions: next }),
      (error) => showRefusal("groupManagementPermissionSetFailed", error),
    );

    const supergroup_id = type["@type"] === "chatTypeSupergroup" ? type.supergroup_id : 0;
    const joining = () => {
      const group = people.group(id);
      return group?.["@type"] === "supergroup"
        ? group
        : { join_to_send_messages: false, join_by_request: false };
    };
    const toSend = () => ({ join_to_send_messages: joining().join_to_send_messages });
    const byRequest = () => ({ join_by_request: joining().join_by_request });
    const onRefused = (error: unknown) => showRefusal("groupManagementSetFailed", error);
    this.joinToSend = new ChosenSettings(
      toSend(),
      (next) => td.query({ "@type": "toggleSupergroupJoinToSendMessages", supergroup_id, ...next }),
      onRefused,
    );
    this.joinByRequest = new ChosenSettings(
      byRequest(),
      (next) => td.query({ "@type": "toggleSupergroupJoinByRequest", supergroup_id, ...next }),
      onRefused,
    );

    this.subscriptions.add(
      td.updates.listen((update) => {
        if (update["@type"] === "updateChatPermissions" && update.chat_id === id)
          this.permissions.hold(update.permissions);
      }),
    );
    this.subscriptions.add(
      people.watch(id, () => {
        this.joinToSend.hold(toSend());
        this.joinByRequest.hold(byRequest());
      }),
    );
  }

  dispose(): void {
    this.subscriptions.dispose();
  }
}
