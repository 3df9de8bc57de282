import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useToggle } from "../../../components/pressable/useToggle.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { MessageChecklist } from "../../../records/MessageChecklist.ts";
import { TranslationBlock } from "../blocks/TranslationBlock.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { CardBubble } from "./CardBubble.tsx";
import styles from "./ChecklistContent.module.css";

/** Things to do, which can be ticked right there. */
export function ChecklistContent(props: ContentProps) {
  const { message, interactions } = props;
  const { l10n } = useL10n();
  const { title, tasks, canMarkTasksAsDone } = message.checklist!;
  return (
    <CardBubble {...props}>
      <div dir="auto" className={styles.title}>
        {title || l10n("tdMessageChecklist")}
      </div>
      <div className={styles.count}>{MessageChecklist.progress(message.checklist!)}</div>
      {tasks.map((task) => (
        <Task
          key={task.id}
          task={task}
          disabled={!canMarkTasksAsDone}
          onTurn={(isDone) => interactions.onToggleChecklistTask(message, task.id, isDone)}
        />
      ))}
      <TranslationBlock message={message} />
    </CardBubble>
  );
}

interface TaskProps {
  task: MessageChecklist["tasks"][number];
  disabled: boolean;
  onTurn: (isDone: boolean) => void;
}

function Task({ task: { text, isCompleted }, disabled, onTurn }: TaskProps) {
  return (
    <Pressable
      className={styles.task}
      role="checkbox"
      aria-checked={isCompleted}
      disabled={disabled}
      onTap={useToggle(isCompleted, onTurn)}
    >
      <AppIcon icon={isCompleted ? "checkboxChecked" : "checkbox"} size={20} />
      <span dir="auto">{text}</span>
    </Pressable>
  );
}
