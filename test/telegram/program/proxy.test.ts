import { expect, it } from "vitest";
import { describeProgram } from "./describeProgram.ts";

describeProgram("whoever uses a proxy", ({ mia, program }) => {
  program.hasListeners = true;

  it("goes through it from the first connection on, with an imported session and with a new account", async () => {
    await mia.open("Ana Lima");
    await mia.send("Hello");
    expect(program.heard).toEqual([]);
    await mia.page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
    await mia.page.getByRole("button", { name: "Mia", exact: true }).first().click();
    await mia.page.getByRole("button", { name: "Add account" }).click();
    await mia.page.getByRole("textbox", { name: /phone/i }).waitFor();
    await mia.page.waitForTimeout(3000);
    expect(program.heard).toEqual([]);
  });

  it("does so after a restart in the middle of that, and after logging out", async () => {
    await program.end();
    const { page } = await program.start();
    const press = (name: string) => page.getByRole("button", { name }).last().click();
    await page.getByRole("banner").getByRole("button").first().click();
    await page.getByRole("dialog").getByRole("button", { name: "Settings" }).click();
    await press("Log Out");
    await page.getByRole("alertdialog").getByRole("button", { name: "Log Out" }).click();
    await page.getByRole("textbox", { name: /phone/i }).waitFor();
    await page.waitForTimeout(3000);
    expect(program.heard).toEqual([]);
  });
});
