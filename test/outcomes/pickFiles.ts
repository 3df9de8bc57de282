import type { Somebody } from "../telegram/program/Somebody.ts";

export interface PickedFile {
  readonly name: string;
  readonly mimeType: string;
  readonly buffer: Buffer;
}

/** Chooses files for the open chat, in one of the two ways that it offers. They wait in the sheet then. */
export async function pickFiles({ page }: Somebody, by: "Image" | "File", ...files: PickedFile[]) {
  if (by === "File") await page.getByTitle("More", { exact: true }).last().click();
  const button = by === "File" ? page.getByRole("button", { name: by, exact: true }) : page.getByTitle(by);
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), button.last().click()]);
  await chooser.setFiles(files);
}

/** Sends what waits in the sheet. */
export async function sendPicked({ page }: Somebody, caption: string): Promise<void> {
  await page.getByRole("textbox", { name: "Add description..." }).fill(caption);
  await page.getByRole("button", { name: /^Send/ }).last().click();
}
