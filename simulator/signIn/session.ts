import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { startLife } from "../life/background.ts";
import { Files } from "../state/Files.ts";
import { OwnWords } from "../state/OwnWords.ts";
import { accountOptions, libraryOptions } from "../state/options.ts";
import { resumeSending } from "../state/sending.ts";
import { World } from "../state/World.ts";
import { buildWorld } from "../world/buildWorld.ts";
import { SignIn } from "./SignIn.ts";
import { firstPhone } from "./testNumbers.ts";

/** Who is signed in, as kept in the place of TDLib's own database file. */
export interface Session {
  readonly phone: string;
  /** Follows from the phone when absent. */
  readonly me?: number;
  readonly name?: readonly [first: string, last: string];
}

const downloadTime = 600;

const ownWordsFile = (account: Account) => `${account.parameters?.database_directory}/own-words.json`;
export const sessionFile = (account: Account) => `${account.parameters?.database_directory}/td.binlog`;

async function readSession(account: Account): Promise<Session | null> {
  const bytes = await account.host.store.read(sessionFile(account));
  if (!bytes) return null;
  return JSON.parse(new TextDecoder().decode(bytes)) as Session;
}

export const userIdOf = ({ phone, me }: Session): number =>
  me ?? (phone === firstPhone ? 5_012_345_678 : 5_100_000_000 + (Number(phone) % 1_000_000));

/** What follows once TDLib has its parameters. */
export async function openDirectory(account: Account): Promise<void> {
  const start = account.options.start ?? (account.clientId === 1 ? "ready" : "phone");
  for (const [name, value] of Object.entries(libraryOptions)) account.setOption(name, value);
  await account.host.sessionImport;
  const stored = await readSession(account);
  if (stored?.phone) return enter(account, stored);
  if (!stored && start === "ready") {
    await save(account, { phone: firstPhone });
    return enter(account, { phone: firstPhone });
  }
  await beginSignIn(account);
}

async function beginSignIn(account: Account): Promise<void> {
  await save(account, { phone: "" });
  account.signIn = new SignIn(account, async (phone, name) => {
    const session = { phone, name };
    await save(account, session);
    account.signIn = null;
    await enter(account, session);
  });
  account.setState({ "@type": "authorizationStateWaitPhoneNumber" });
  account.setConnection({ "@type": "connectionStateReady" });
}

const save = (account: Account, session: Session) =>
  account.host.store.write(sessionFile(account), new TextEncoder().encode(JSON.stringify(session)));

function makeWorld(account: Account, session: Session): World {
  const { database_directory: database = "", files_directory } = account.parameters ?? {};
  const { latency = 0 } = account.options;
  const directories = { database, files: files_directory || `${database}/files` };
  const files = new Files(directories, account.host.store, {
    emit: (update) => world.emit(update),
    wait: (milliseconds) => world.account.host.scheduler.wait(milliseconds),
    plan: () => world.account.server.plan("downloadFile", latency > 0 ? downloadTime : 0),
    online: () => world.account.server.whenOnline,
  });
  const world = new World(userIdOf(session), files, account);
  buildWorld(world, account.options, session);
  return world;
}

/** What the library finds once somebody is signed in, and what it has to send yet. */
async function findWorld(account: Account, session: Session): Promise<[World, readonly td.message[]]> {
  const { worlds } = account.options;
  const present = worlds?.get(userIdOf(session));
  if (present) return [present, present.beginAnew(account)];
  const world = makeWorld(account, session);
  if (worlds) {
    worlds.set(userIdOf(session), world);
    return [world, []];
  }
  account.ownWords = new OwnWords(account.host.store, ownWordsFile(account));
  return [world, await account.ownWords.restore(world)];
}

async function enter(account: Account, session: Session): Promise<void> {
  account.session = session;
  const [world, unsent] = await findWorld(account, session);
  const me = userIdOf(session);
  account.setWorld(world);
  for (const [name, value] of Object.entries(accountOptions(me, world.me.is_premium))) {
    account.setOption(name, value);
  }
  const value = { "@type": "optionValueInteger", value: String(account.now()) } as const;
  account.emit({ "@type": "updateOption", name: "unix_time", value });
  account.setState({ "@type": "authorizationStateReady" });
  world.announce("user", me);
  for (const [scope, notification_settings] of world.chats.scopes) {
    account.emit({
      "@type": "updateScopeNotificationSettings",
      scope: { "@type": scope },
      notification_settings,
    });
  }
  account.emit(world.chats.foldersUpdate());
  account.setConnection({ "@type": "connectionStateUpdating" });
  // Before anything that is sent from now on.
  for (const message of unsent) resumeSending(account, world.chats.get(message.chat_id), message);
  await account.connect();
  if (account.options.isLively) startLife(account);
}

/** Leaves the account; its database is empty afterwards. */
export async function leave(account: Account): Promise<void> {
  account.signIn?.end();
  account.setState({ "@type": "authorizationStateLoggingOut" });
  await account.server.answer("logOut");
  account.session = null;
  await account.ownWords?.saved;
  account.ownWords = null;
  await account.host.store.remove(ownWordsFile(account));
  await account.host.store.remove(sessionFile(account));
  await shut(account);
}

export async function shut(account: Account): Promise<void> {
  account.signIn?.end();
  account.signIn = null;
  account.setState({ "@type": "authorizationStateClosing" });
  account.setWorld(null);
  account.abort();
  await account.ownWords?.saved;
  account.setState({ "@type": "authorizationStateClosed" });
}
