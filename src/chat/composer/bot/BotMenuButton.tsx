import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { maySend } from "../../maySend.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { BotMenuInfo } from "../../model/records/BotMenuInfo.ts";
import { chooseFromBotMenu } from "./chooseFromBotMenu.tsx";
import { useButtonPresses } from "./useButtonPresses.ts";

interface BotMenuButtonProps {
  vm: ChatViewModel;
  className?: string;
}

/** In a chat with a bot: its mini app and its commands. */
export function BotMenuButton(props: BotMenuButtonProps) {
  const isOffered = useSelector(
    props.vm,
    (vm) => vm.isBot && (isAwaited(vm) || hasWebApp(vm) || hasCommands(vm)),
  );
  return isOffered && <MenuButton {...props} />;
}

function MenuButton({ vm, className }: BotMenuButtonProps) {
  const { l10n } = useL10n();
  const buttons = useButtonPresses(vm);
  const isDisabled = useSelector(vm, isAwaited);
  const open = async () => {
    const menu = hasWebApp(vm) ? vm.botMenu : undefined;
    const choice = hasCommands(vm) ? await chooseFromBotMenu(menu, vm.botCommands!) : "webApp";
    if (choice === undefined || vm.isDisposed) return;
    if (choice === "webApp") await buttons.openMenuApp(menu);
    else if (await maySend(vm, { kinds: ["text"] })) vm.sendCommand(`/${choice.command}`);
  };
  return (
    <Pressable
      className={className}
      label={l10n("chatMenu")}
      aria-haspopup="dialog"
      disabled={isDisabled}
      onTap={() => void open()}
    >
      <AppIcon icon="menu" size={20} />
    </Pressable>
  );
}

const hasWebApp = ({ botMenu }: ChatViewModel) => botMenu !== undefined && BotMenuInfo.isWebApp(botMenu);
const hasCommands = ({ botCommands = [] }: ChatViewModel) => botCommands.length > 0;
const isAwaited = ({ botCommands }: ChatViewModel) => botCommands === undefined;
