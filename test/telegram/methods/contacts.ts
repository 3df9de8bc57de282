import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { Person } from "../world/Person.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { now } from "../world/time.ts";
import { peerOf } from "../world/tlPeer.ts";
import { peerSettings, tlUser } from "../world/tlPeople.ts";
import type { Methods } from "./Methods.ts";
import { personOf } from "./people.ts";

/** Whom the user knows, and how others are found. */
export const contacts: Methods = {
  "contacts.getContacts": (account) => {
    const known = [...account.people.values()].filter(({ id, isContact }) => isContact && id !== account.me);
    return {
      _: "contacts.contacts",
      contacts: known.map(({ id }) => ({ _: "contact", user_id: id, mutual: true })),
      saved_count: 0,
    };
  },
  "contacts.addContact": (account, { id, first_name, last_name }) =>
    change(account, personOf(account, id), { isContact: true, firstName: first_name, lastName: last_name }),
  "contacts.deleteContacts": (account, { id }) => {
    const people = id.map((one) => personOf(account, one));
    for (const person of people) {
      person.isContact = false;
      account.neighbours?.introduce(account, person);
    }
    return account.updates(...people.map(settingsUpdate));
  },
  "contacts.importContacts": (account, { contacts: given }) => ({
    _: "contacts.importedContacts",
    imported: given.flatMap(({ phone, client_id, first_name, last_name }) => {
      const person = withPhone(account, phone);
      if (!person) return [];
      change(account, person, { isContact: true, firstName: first_name, lastName: last_name });
      return [{ _: "importedContact" as const, user_id: person.id, client_id }];
    }),
  }),
  "contacts.search": (account, { q }) => {
    const has = (text: string | undefined) => text?.toLowerCase().includes(q.toLowerCase());
    const people = [...account.people.values()].filter(({ id }) => id !== account.me);
    const known = people.filter((one) => one.isContact && has(`${one.firstName} ${one.lastName}`));
    const others = people.filter((one) => !one.isContact && has(one.username));
    const groups = account.allChats.filter(({ info }) => has(info.username));
    return {
      _: "contacts.found",
      my_results: known.map(({ id }) => peerOf(id)),
      results: [...others.map(({ id }) => peerOf(id)), ...groups.map(({ peer }) => peer)],
    };
  },
  "contacts.resolveUsername": (account, { username }) => {
    const found = withUsername(account, username);
    if (!found) throw new TelegramError(400, "USERNAME_NOT_OCCUPIED");
    return { _: "contacts.resolvedPeer", peer: found.peer };
  },
  "contacts.resolvePhone": (account, { phone }) => {
    const found = withPhone(account, phone);
    if (!found) throw new TelegramError(400, "PHONE_NOT_OCCUPIED");
    return { _: "contacts.resolvedPeer", peer: peerOf(found.id) };
  },
  "contacts.exportContactToken": ({ me }) => ({
    _: "exportedContactToken",
    url: `https://t.me/contact/${me}`,
    expires: now() + 3600,
  }),
  "contacts.importContactToken": (account, { token }) => {
    const person = account.people.get(Number(token));
    if (!person) throw new TelegramError(400, "IMPORT_TOKEN_INVALID");
    return tlUser(person, account.me);
  },
  "contacts.getStatuses": (account) =>
    [...account.people.values()].flatMap((person) => {
      const { status } = tlUser(person, account.me) as { readonly status?: Written<"UserStatus"> };
      return person.isContact && status ? [{ _: "contactStatus", user_id: person.id, status }] : [];
    }),
  "contacts.getBirthdays": () => ({ _: "contacts.contactBirthdays" }),
  "messages.getPeerSettings": (account, { peer }) => {
    const person = account.people.get(account.chatOf(peer).id);
    return { _: "messages.peerSettings", settings: person ? peerSettings(person) : { _: "peerSettings" } };
  },
  "contacts.getTopPeers": () => ({ _: "contacts.topPeersDisabled" }),
};

function change(account: TelegramAccount, person: Person, news: Partial<Person>): Written<"Updates"> {
  Object.assign(person, news);
  return account.updates(settingsUpdate(person));
}

const settingsUpdate = (person: Person): Written<"Update"> => ({
  _: "updatePeerSettings",
  peer: peerOf(person.id),
  settings: peerSettings(person),
});

const withPhone = (account: TelegramAccount, phone: string): Person | undefined =>
  [...account.people.values()].find((person) => person.phone && person.phone === phone.replace(/\D/g, ""));

/** Users, groups and channels share their names. */
export function withUsername(account: TelegramAccount, username: string): ServerChat | undefined {
  return account.allChats.find(({ kind, id, info }) => {
    const name = kind === "user" ? account.people.get(id)?.username : info.username;
    return name?.toLowerCase() === username.toLowerCase();
  });
}
