import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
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
      {tasks.map(({ id, text, isCompleted }) => (
        <Pressable
          key={id}
          className={styles.task}
          role="checkbox"
          aria-checked={isCompleted}
          disabled={!canMarkTasksAsDone}
          onTap={() => interactions.onToggleChecklistTask(message, id, !isCompleted)}
        >
          <AppIcon icon={isCompleted ? "checkboxChecked" : "checkbox"} size={20} />
          <span dir="auto">{text}</span>
        </Pressable>
      ))}
      <TranslationBlock message={message} />
    </CardBubble>
  );
}
