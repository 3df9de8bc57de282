import { Button } from "../components/controls/Button.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useModels } from "../models/useModels.ts";
import type { Profile } from "./useProfile.ts";

/** Opens the mini app of a bot that has one. */
export function OpenAppButton({ profile: { person, name, userId } }: { profile: Profile }) {
  const { l10n } = useL10n();
  const { miniApps } = useModels();
  if (!person?.hasMainWebApp) return null;
  const open = () => void miniApps.openMain({ botUserId: userId, chatId: userId, title: name });
  return (
    <Button kind="primary" onTap={open}>
      {l10n("miniAppOpenApp")}
    </Button>
  );
}
