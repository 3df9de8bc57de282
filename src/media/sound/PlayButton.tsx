import type { ReactNode } from "react";
import type { Listenable } from "../../base/ChangeNotifier.ts";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";

/** What plays, or could. */
interface Playing extends Listenable {
  readonly isLoading: boolean;
  readonly isPlaying: boolean;
}

interface PlayButtonProps {
  sound: Playing;
  /** Of the glyph. */
  size: number;
  disabled?: boolean;
  className?: string;
  /** Beneath the glyph. */
  children?: ReactNode;
  onTap: () => void;
}

/** Starts a sound and pauses it, and shows which of them it would do. */
export function PlayButton({ sound, size, children, ...rest }: PlayButtonProps) {
  const { l10n } = useL10n();
  const isWanted = useSelector(sound, ({ isLoading, isPlaying }) => isLoading || isPlaying);
  return (
    <Pressable {...rest} label={l10n(isWanted ? "musicPlayerPause" : "musicPlayerPlay")}>
      {children}
      <PlayGlyph sound={sound} size={size} />
    </Pressable>
  );
}

function PlayGlyph({ sound, size }: Pick<PlayButtonProps, "size" | "sound">) {
  const isLoading = useSelector(sound, ({ isLoading }) => isLoading);
  const isPlaying = useSelector(sound, ({ isPlaying }) => isPlaying);
  if (isLoading) return <ProgressRing size={size} color="currentColor" />;
  return <AppIcon icon={isPlaying ? "pauseSolid" : "playSolid"} size={size} />;
}
