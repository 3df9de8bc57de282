import { useEffect, useRef } from "react";
import { useIsShown } from "../base/useIsShown.ts";
import { showFailure } from "../components/overlay/showFailure.ts";
import { useAccount } from "../models/useAccount.ts";
import { useNavigator } from "../navigation/usePage.ts";
import { makePrivateChat } from "./makePrivateChat.ts";

/** Opens the private chat with a user, or the search in it, over the view's page. */
export function usePrivateChat(userId: number): (page: "chat" | "chatSearch", title: string) => void {
  const account = useAccount();
  const navigator = useNavigator();
  const isOpening = useRef(false);
  const isShown = useIsShown();
  useEffect(() => {
    // What Telegram has of it is here by the time that the user wants it.
    if (!account.people.chat(userId)) {
      void account.td.ask({ "@type": "createPrivateChat", user_id: userId, force: false });
    }
  }, [account, userId]);
  const open = async (page: "chat" | "chatSearch", title: string) => {
    if (isOpening.current) return;
    isOpening.current = true;
    try {
      await makePrivateChat(account, userId);
      if (isShown.current) void navigator.push(page, { chatId: userId, title });
    } catch (error) {
      showFailure(error, "loadFailed");
    } finally {
      isOpening.current = false;
    }
  };
  return (page, title) => void open(page, title);
}
