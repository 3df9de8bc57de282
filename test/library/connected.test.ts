/*
 * Runs the library against a far side that the test steers through `happen`, and checks sending,
 * receiving and the two ways in which a session ends. The tests go on only when the update they
 * wait for has come.
 */
import { expect, it } from "vitest";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import { seeded } from "./seededAccount.ts";
import { describeLibrary, withConnectedLibrary } from "./withLibrary.ts";

const { anna } = seeded;

describeLibrary("the real library, connected", () => {
  it("sends a text under a new id and receives one", () =>
    withConnectedLibrary(async (td, happen) => {
      // The answer carries a provisional id. The lasting one comes with the update below, which
      // names the provisional one as `old_message_id`.
      const { id } = await td.query({
        "@type": "sendMessage",
        chat_id: anna.id,
        input_message_content: {
          "@type": "inputMessageText",
          text: { "@type": "formattedText", text: "Hi" },
        },
      });
      const sent = await td.nextUpdate((update) => update["@type"] === "updateMessageSendSucceeded");
      expect(sent).toMatchObject({ old_message_id: id, message: { content: { text: { text: "Hi" } } } });
      expect(TdJson.obj(sent, "message")).not.toHaveProperty("sending_state");

      happen({ deliverText: [anna.id, "Hello back"] });
      // The sent text may be told as a new message too, hence the check that this one isn't
      // outgoing.
      const received = await td.nextUpdate(
        (update) =>
          update["@type"] === "updateNewMessage" && TdJson.obj(update, "message")?.is_outgoing === false,
      );
      expect(received).toMatchObject({
        message: { chat_id: anna.id, content: { text: { text: "Hello back" } } },
      });
    }));

  it.each(["the user signs out", "the session is ended from another device"])("closes when %s", (cause) =>
    withConnectedLibrary(async (td, happen) => {
      if (cause === "the user signs out") await td.query({ "@type": "logOut" });
      else happen({ endSessions: true });
      // Whoever ends the session, both states have to come, first LoggingOut and then Closed.
      for (const state of ["LoggingOut", "Closed"]) {
        await td.nextUpdate(
          (update) =>
            TdJson.type(TdJson.obj(update, "authorization_state") ?? {}) === `authorizationState${state}`,
        );
      }
    }),
  );
});
