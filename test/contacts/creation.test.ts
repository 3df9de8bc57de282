import { expect, it } from "vitest";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

it("makes a group with its photo and people", async () => {
  const simulated = await SimulatedAccount.start();
  const { people, newChats, td } = simulated.account;
  const [ana] = (await td.query({ "@type": "searchContacts", query: "Ana", limit: 1 })).user_ids;
  await simulated.files.write("/photo.jpg", new Uint8Array(9));
  newChats.group.change({ photo: "/photo.jpg" });
  const created = await newChats.group.create("Picnic", [ana!]);
  expect(created).toMatchObject({ title: "Picnic", photoRefusal: undefined, notAdded: [] });
  const { chatId } = created!;
  expect([people.nameOf(chatId), people.memberCount(chatId)]).toEqual(["Picnic", 2]);
  expect(people.chat(chatId)?.photo).toBeDefined();
  simulated.close();
});

it("hears of it when the user is in too many groups", async () => {
  const simulated = await SimulatedAccount.start({ chats: 1600 });
  await expect(simulated.account.newChats.channel.create("Birds")).rejects.toThrow("CHANNELS_TOO_MUCH");
  simulated.close();
});
