/** Somebody whose number was shared. */
export interface MessageContact {
  readonly name: string;
  /** As Telegram has it, digits only. */
  readonly phone: string;
  /** 0 for somebody who isn't on Telegram, as far as is known. */
  readonly userId: number;
}
