import { useEffect, useState } from "react";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { ChatListViewModel } from "./ChatListViewModel.ts";

/** A chat list model that lives as long as the view. */
export function useStartedModel(): ChatListViewModel {
  const account = useAccount();
  const { ghostMode } = useModels();
  const [model] = useState(() => new ChatListViewModel(account, ghostMode));
  useEffect(() => {
    model.onAppear();
    return () => model.dispose();
  }, [model]);
  return model;
}
