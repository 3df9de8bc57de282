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
});
