/** What is asked before something is lost; all are keys, or texts that are shown as they are. */
export interface Question {
  readonly title: string;
  readonly message: string;
  readonly confirmText: string;
}
