import { useEffect } from "react";
import type { Disposable } from "../base/Disposable.ts";
import { useAccount } from "../models/useAccount.ts";
import { keepOpen } from "../tdlib/keepOpen.ts";
import { makePrivateChat } from "./makePrivateChat.ts";

/** TDLib asks again for what a profile tells, such as the bio, only while the chat with its user is open. */
export function useNewsOf(userId: number): void {
  const account = useAccount();
  useEffect(() => {
    let isShown = true;
    let opened: Disposable | undefined;
    const open = () => {
      if (isShown) opened = keepOpen(account.td, userId);
    };
    // Who has no chat has no news either.
    void makePrivateChat(account, userId).then(open, () => {});
    return () => {
      isShown = false;
      opened?.dispose();
    };
  }, [account, userId]);
}
