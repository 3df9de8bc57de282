import type { ListFormInput } from "../../../navigation/Pages.ts";
import { ListForm } from "./ListForm.tsx";
import { useLimits } from "./useLimits.ts";

/** A question and the answers to choose from. */
export function PollComposerView(input: ListFormInput) {
  const { count } = useLimits({ count: "poll_answer_count_max" }, { count: 10 });
  return (
    <ListForm
      title="pollComposerCreatePollTitle"
      heading={{ hint: "pollComposerQuestionRequired", maxLength: 255, isMultiline: true }}
      entry={{ hint: "pollComposerOptionLabel", add: "pollComposerAddOption", maxLength: 100 }}
      least={2}
      most={count}
      note="pollComposerSingleChoiceLimitHint"
      {...input}
    />
  );
}
