import { useSelector } from "../../base/useSelector.ts";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { failureOf } from "../model/state/WindowEnd.ts";

interface FailedEndViewProps {
  model: ChatViewModel;
  end: "olderEnd" | "newerEnd";
}

/** Says that the next messages were refused, and offers to ask again where that can help. */
export function FailedEndView({ model, end }: FailedEndViewProps) {
  const isRetrying = useSelector(model, (chat) => chat[end].state === "loading");
  const failure = useSelector(model, (chat) => failureOf(chat[end]));
  if (!failure) return null;
  return (
    <LoadFailure
      error={failure.error}
      isRetrying={isRetrying}
      onRetry={failure.mustWait ? undefined : () => void model.retry(end)}
    />
  );
}
