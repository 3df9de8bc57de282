/*
 * Checks how a music name is read out of a bio, and that a search result is accepted only if its
 * title occurs in that name.
 */
import { expect, test } from "vitest";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { findNamedMusic, musicNamedIn } from "./findNamedMusic.ts";

// The name ends with its line, so "Porto" is left out, but it may start on the line after the
// colon.
test.each([
  ["Ceramics.\nMUSIC： Slow Ferry \nPorto", "Slow Ferry"],
  ["Favourite music:X", "X"],
  ["音乐:\n慢船", "慢船"],
  ["I love music", ""],
])("%j names %j", (bio, expected) => {
  expect(musicNamedIn(bio)).toBe(expected);
});

test.each([
  ["The Harbour Lights - slow ferry", "Slow Ferry"],
  // Its caption had the words.
  ["Morning Tram", undefined],
])("what was found for %j counts only when it is that piece", async (name, expected) => {
  const audio = { "@type": "audio", title: "Slow Ferry", duration: 9, audio: { "@type": "file", id: 5 } };
  const content = { "@type": "messageAudio", audio, caption: { "@type": "formattedText", text: name } };
  const messages = [{ "@type": "message", id: 1, chat_id: 2, date: 3, content }];
  // Gives the same piece whatever is asked, so only the title check decides.
  const ask = async () => ({ "@type": "foundMessages", messages });
  expect((await findNamedMusic({ ask } as unknown as TdAccount, name))?.title).toBe(expected);
});
