import { useMemo } from "react";
import { useModels } from "../../../models/useModels.ts";
import { useNavigator } from "../../../navigation/usePage.ts";
import { ButtonPresses } from "../../actions/ButtonPresses.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";

export function useButtonPresses(vm: ChatViewModel): ButtonPresses {
  const navigator = useNavigator();
  const { links, miniApps } = useModels();
  return useMemo(() => new ButtonPresses(vm, navigator, links, miniApps), [vm, navigator, links, miniApps]);
}
