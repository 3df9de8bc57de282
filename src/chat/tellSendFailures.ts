import type { Disposable } from "../base/Disposable.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { showToast } from "../components/overlay/showToast.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";
import { sendRefusalText } from "./sendRefusalText.ts";

/** Says what Telegram refuses of that which the user sends in the conversation. */
export function tellSendFailures(vm: ChatViewModel): Disposable {
  return vm.sendFailures.listen(({ error, keptAs }) => {
    if (keptAs === "sent") showFailure(error, "chatDeleteActionsFailed");
    else showToast(AppStrings.t("chatMessageNotSent", { value1: sendRefusalText(vm, error) }));
  });
}
