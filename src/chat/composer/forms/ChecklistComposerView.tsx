import type { ListFormInput } from "../../../navigation/Pages.ts";
import { ListForm } from "./ListForm.tsx";
import { useLimits } from "./useLimits.ts";

/** A title and things to do. */
export function ChecklistComposerView(input: ListFormInput) {
  const limits = useLimits(
    {
      count: "checklist_task_count_max",
      title: "checklist_title_length_max",
      task: "checklist_task_text_length_max",
    },
    { count: 30, title: 255, task: 100 },
  );
  return (
    <ListForm
      title="checklistComposerNewChecklistTitle"
      heading={{ hint: "checklistComposerTitleLabel", maxLength: limits.title }}
      entry={{
        hint: "checklistComposerTaskLabel",
        add: "checklistComposerAddTask",
        maxLength: limits.task,
        icon: "emptyCircle",
      }}
      least={1}
      most={limits.count}
      note="checklistComposerPremiumLimitHint"
      {...input}
    />
  );
}
