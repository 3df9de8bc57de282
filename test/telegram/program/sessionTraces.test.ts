import { expect, it, onTestFinished } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { Telegram } from "../Telegram.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

describeLibrary("a session that was ended from the phone", () => {
  it.each(["while the program runs", "while it is closed"])(
    "leaves nothing of its user on the disk: %s",
    async (when) => {
      const telegram = new Telegram();
      const account = telegram.addAccount({ id: 1000777333, firstName: "Miranda", phone: "49123456789" });
      account.addMessage(account.addPerson({ id: 1001, firstName: "Ana" }), 1001, "Hello");
      const program = new TelegramProgram(telegram);
      onTestFinished(() => program.stop());
      const traces = () => program.filesWith("Miranda", "1000777333", "23456789", "2345 6789");
      await program.start();
      await expect
        .poll(traces)
        .toEqual(["preferences.json", "documents/account_session_backups/1000777333.json"]);
      if (when === "while it is closed") await program.end();
      account.endSessions();
      // There is no chat to wait for any more.
      if (when === "while it is closed") program.start().catch(() => {});
      await expect.poll(traces).toEqual([]);
      await program.user.page.getByText("Log in to Telegram").waitFor();
      const question = program.user.page.getByRole("alertdialog");
      expect(await question.innerText()).not.toContain("Miranda");
      expect(traces()).toEqual([]);
    },
  );
});
