import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useMe } from "../../people/usePeople.ts";
import { ownStatus } from "./ownStatus.ts";

/** The custom emoji that the signed-in user chose last, whether Telegram has it yet or not; 0 for none. */
export function useOwnStatus(): bigint {
  const { shown } = useKeptSettings(ownStatus(useAccount()));
  const me = useMe();
  return shown ? BigInt(shown.id) : (me?.emojiStatusId ?? 0n);
}
