import { afterEach, expect, it } from "vitest";
import { ContactsViewModel } from "../../src/contacts/ContactsViewModel.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

let simulated: SimulatedAccount;
let model: ContactsViewModel;
afterEach(() => {
  model.dispose();
  simulated.close();
});

async function start(): Promise<void> {
  simulated = await SimulatedAccount.start();
  model = new ContactsViewModel(simulated.account);
  model.connect();
}

const names = (tab: Parameters<ContactsViewModel["ids"]>[0]) =>
  model.ids(tab).map((id) => simulated.account.people.nameOf(id));

const change = (user_id: number, first_name: string) =>
  simulated.client.query({
    "@type": "addContact",
    user_id,
    contact: { "@type": "importedContact", phone_number: "", first_name, last_name: "" },
    share_phone_number: false,
  });

it("has all contacts for one request, in the order of the language, and follows every change", async () => {
  await start();
  const before = simulated.library.sent.length;
  model.load("friends");
  await expect.poll(() => model.isLoading("friends")).toBe(false);
  expect(simulated.library.sent.slice(before).map((request) => request["@type"])).toEqual(["getContacts"]);
  expect(names("friends").slice(0, 2)).toEqual(["Ana Ferreira", "Ben Okafor"]);

  const [ana, ben] = model.ids("friends");
  await change(ana!, "émile");
  await change(ben!, "Zz");
  const order = names("friends");
  // Neither capitals nor accents send a name to the end.
  expect(order.indexOf("émile")).toBe(order.indexOf("Elif Yıldız") + 1);
  expect(order.indexOf("Zz")).toBe(order.indexOf("Zoë van Dijk") + 1);

  await simulated.client.query({ "@type": "removeContacts", user_ids: [ana!] });
  expect(names("friends")).not.toContain("émile");
});

it("lists joined groups and channels apart, until the user leaves them", async () => {
  await start();
  model.load("groups");
  await expect.poll(() => model.isLoading("groups")).toBe(false);
  expect(names("groups")).toContain("Slow Hikers");
  expect(names("channels")).toContain("City Trams");
  expect(names("channels")).not.toContain("Slow Hikers");
  const groups = model.ids("groups");
  await simulated.client.query({ "@type": "leaveChat", chat_id: simulated.chatId("Slow Hikers") });
  await expect.poll(() => names("groups")).not.toContain("Slow Hikers");
  expect(model.ids("groups")).toHaveLength(groups.length - 1);
});

it("says that the contacts couldn't be had, and tries again", async () => {
  await start();
  simulated.refuse("getContacts");
  model.load("friends");
  await expect.poll(() => model.hasFailed("friends")).toBe(true);
  simulated.allow("getContacts");
  model.load("friends");
  await expect.poll(() => model.isLoading("friends") || model.hasFailed("friends")).toBe(false);
});
