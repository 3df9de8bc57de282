import { useEffect, useState } from "react";
import { ChatListViewModel } from "./ChatListViewModel.ts";

/** A chat list model that lives as long as the view. */
export function useStartedModel(): ChatListViewModel {
  const [model] = useState(() => new ChatListViewModel());
  useEffect(() => {
    model.onAppear();
    return () => model.dispose();
  }, [model]);
  return model;
}
