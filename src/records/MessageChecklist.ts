export interface MessageChecklistTask {
  readonly id: number;
  readonly text: string;
  readonly isCompleted: boolean;
}

export interface MessageChecklist {
  readonly title: string;
  readonly tasks: readonly MessageChecklistTask[];
  readonly canMarkTasksAsDone: boolean;
}

export const MessageChecklist = {
  completedCount: (checklist: MessageChecklist): number =>
    checklist.tasks.filter((task) => task.isCompleted).length,
};
