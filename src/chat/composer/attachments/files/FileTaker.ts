/** Takes what is dropped on a text field or pasted into it and isn't text. */
export interface FileTaker {
  send(files: readonly File[]): Promise<void>;
  /** What the browser doesn't hand over with a paste. */
  sendClipboard(): Promise<void>;
}
