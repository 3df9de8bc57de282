import { expect, it, vi } from "vitest";
import { showChatPhotos } from "../../src/chat/showChatPhotos.ts";
import { PhotoRow } from "../../src/media/images/PhotoRow.ts";
import { showPhotos } from "../../src/media/images/showPhotos.tsx";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

vi.mock("../../src/media/images/showPhotos.tsx", () => ({ showPhotos: vi.fn() }));

it("goes through all photos of a chat from an old one on, in spite of refusals and gaps", async () => {
  const account = await SimulatedAccount.start();
  const chat_id = account.chatId("Oscar Nyström");
  const filter = { "@type": "searchMessagesFilterPhoto" } as const;
  const all = await account.client.query({ "@type": "searchChatMessages", chat_id, filter, limit: 100 });
  const ids = all.messages.map(({ id }) => id).reverse();
  const model = await account.open("Oscar Nyström", { initialMessageId: ids[10]! });
  const { messages: loaded } = model;
  account.refuse("searchChatMessages");
  const row = await new Promise<PhotoRow>((resolve) => {
    vi.mocked(showPhotos).mockImplementation(async (_, opened, newer, __, older) => {
      resolve(new PhotoRow(opened, newer, older));
      await new Promise(() => {});
    });
    void showChatPhotos(model, model.message(ids[10]!)!, null);
  });
  const shown = () => row.photos.map(({ id }) => id);
  const count = row.photos.length;
  expect(ids.join()).toContain(shown().join());
  expect(count).toBeLessThan(ids.length);
  // Telegram knows its place among all of them.
  const place = () => (row.missing[0] ?? Number.NaN) + shown().indexOf(ids[10]!);
  await settled(row, () => place() === 10);

  const lookOn = async () => {
    row.look(-1);
    row.look(count);
    await quiet();
  };
  await lookOn();
  expect(shown()).toHaveLength(count);
  account.allow("searchChatMessages");
  await lookOn();
  expect(shown()).toEqual(ids);
  await settled(row, () => row.missing.every((left) => left === 0));
  // Others came while the machine slept.
  account.tell({ "@type": "zelkMessagesSkipped", chat_id, next_message_id: ids.at(-1)! });
  const asked = account.sent("searchChatMessages").length;
  await expect.poll(() => account.sent("searchChatMessages").length).toBeGreaterThan(asked);
  await quiet();
  expect(shown()).toEqual(ids);
  expect(model.messages).toBe(loaded);
  account.close();
});
