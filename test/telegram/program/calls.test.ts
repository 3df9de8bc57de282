import { expect, it } from "vitest";
import { SignalCipher } from "../../../src/calls/engine/SignalCipher.ts";
import { PhoneCall } from "../world/PhoneCall.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("calls over the real library", ({ mia, account, ana }) => {
  const dialog = () => mia.page.getByRole("dialog");
  const tap = (name: string) => mia.page.getByRole("button", { name, exact: true }).click();

  it("one that rings goes on ringing in a window that is loaded anew; two who talk share a key", async () => {
    const call = PhoneCall.from(account, ana, "zelk-1");
    await dialog().getByRole("heading", { name: "Ana Lima" }).waitFor();
    await mia.page.reload();
    await tap("Accept");
    await dialog().getByText("End-to-end encrypted").waitFor();

    const cipher = await SignalCipher.create(new Uint8Array(call.key), true);
    const heard = () => Promise.all(call.signals.map((bytes) => cipher.open(new Uint8Array(bytes))));
    await expect.poll(heard).toContainEqual(expect.objectContaining({ t: "offer" }));
    call.signal(Buffer.from(await cipher.seal({ t: "state", m: true, v: false, n: 1, a: 0 })));
    await expect.poll(heard).toContainEqual({ n: 0, a: 1 });
    call.discard("hungUp");
    await dialog().waitFor({ state: "detached" });
  });

  it("what was being said into a chat when somebody calls waits there, and can still be sent", async () => {
    await mia.open("Ana Lima");
    await tap("Voice");
    const box = (await mia.page.getByRole("button", { name: "Hold to talk" }).boundingBox())!;
    await mia.page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
    await mia.page.mouse.down();
    await mia.page.getByText(/^0:0[1-9]$/).waitFor();
    const call = PhoneCall.from(account, ana, "zelk-1");
    await dialog().getByRole("heading", { name: "Ana Lima" }).waitFor();
    await mia.page.mouse.up();
    call.discard("missed");
    const unsent = mia.page.getByRole("group", { name: "Unsent voice message" });
    expect(ana.newest?.media).toBeUndefined();
    await unsent.getByRole("button", { name: "Send" }).click();
    await expect.poll(() => ana.newest?.media).toBeDefined();
    await unsent.waitFor({ state: "detached" });
  });

  it("who calls learns that the other person declined, or has another program", async () => {
    const dial = async () => {
      const known = account.calls.length;
      await tap("More");
      await tap("Voice call");
      await expect.poll(() => account.calls.length).toBe(known + 1);
      return account.calls.at(-1)!;
    };
    await mia.open("Ana Lima");
    const declined = await dial();
    declined.ring();
    declined.discard("busy");
    await dialog().getByText("Declined by the other person").waitFor();
    await tap("Close");
    const foreign = await dial();
    foreign.accept({ ...foreign.protocol, library_versions: ["9.0.0"] });
    await dialog().getByText("doesn’t support calls with Zelk").waitFor();
    await expect.poll(() => foreign.end).toBe("hungUp");
  });
});
