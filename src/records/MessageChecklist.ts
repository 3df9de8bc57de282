export interface MessageChecklistTask {
  readonly id: number;
  readonly text: string;
  readonly isCompleted: boolean;
}

export interface MessageChecklist {
  readonly title: string;
  readonly tasks: readonly MessageChecklistTask[];
  /** Those of a very long list that aren't drawn yet. */
  readonly furtherTasks?: readonly MessageChecklistTask[];
  readonly canMarkTasksAsDone: boolean;
}

export const MessageChecklist = {
  /** How much is done, as "3/5". */
  progress({ tasks, furtherTasks = [] }: MessageChecklist): string {
    const all = [...tasks, ...furtherTasks];
    return `${all.filter((task) => task.isCompleted).length}/${all.length}`;
  },
};
