import type { CDPSession, Page } from "playwright-core";

/** What somebody's keys do while they compose characters, as the browser hears it from the system. */
export class InputMethod {
  private constructor(private readonly input: CDPSession) {}

  static async of(page: Page): Promise<InputMethod> {
    return new InputMethod(await page.context().newCDPSession(page));
  }

  /** Shows each of the texts in place of the one before, underlined. */
  async compose(...texts: readonly string[]): Promise<void> {
    for (const text of texts) {
      const { length } = text;
      await this.input.send("Input.imeSetComposition", {
        text,
        selectionStart: length,
        selectionEnd: length,
      });
    }
  }

  /** Keys that the input method takes for itself. */
  async press(...keys: readonly string[]): Promise<void> {
    for (const key of keys) {
      const taken = { key, code: key, windowsVirtualKeyCode: 229 };
      await this.input.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...taken });
      await this.input.send("Input.dispatchKeyEvent", { type: "keyUp", key, code: key });
    }
  }

  /** A key that it leaves to the program, with Control. */
  async command(key: string, code: string, windowsVirtualKeyCode: number): Promise<void> {
    const pressed = { key, code, windowsVirtualKeyCode, modifiers: 2 };
    await this.input.send("Input.dispatchKeyEvent", { type: "rawKeyDown", ...pressed });
    await this.input.send("Input.dispatchKeyEvent", { type: "keyUp", ...pressed });
  }

  /** Ends the composition with the text that was chosen. */
  async choose(text: string): Promise<void> {
    await this.input.send("Input.insertText", { text });
  }
}
