import { describe, expect, it, vi } from "vitest";
import type { LogOutNews } from "../../src/auth/AccountStore.ts";
import { delay } from "../../src/base/timing.ts";
import { type Disk, Machine } from "./Machine.ts";

vi.mock("../../src/base/debugLog.ts", () => ({ debugLog: () => {} }));

const [anna, boris, clara] = ["12025550101", "12025550102", "12025550105"] as const;
const withPassword = "12025550110";

const phonesOf = ({ accounts }: Machine) =>
  accounts.accounts.map((account) => account.phone.replace(/\D/g, ""));

/** The disk of a machine with these accounts, the last one active. */
async function withAccounts(...phones: string[]): Promise<Disk> {
  const machine = await Machine.start();
  for (const [index, phone] of phones.entries()) {
    if (index > 0) machine.accounts.addAccount(machine.auth);
    await machine.signIn(phone);
  }
  machine.kill();
  return machine.disk;
}

interface Case {
  readonly before: readonly string[];
  readonly act: (machine: Machine) => Promise<void>;
  /** Who may be signed in when the program is killed on the way, and at the end. */
  readonly possible: readonly (readonly string[])[];
}

const cases: Record<string, Case> = {
  "the first login": {
    before: [],
    act: (machine) => machine.signIn(anna),
    possible: [[], [anna]],
  },
  "adding an account": {
    before: [anna],
    act: async (machine) => {
      machine.accounts.addAccount(machine.auth);
      await machine.signIn(boris);
    },
    possible: [[anna], [anna, boris]],
  },
  "giving up an account that waits for its password": {
    before: [anna, boris],
    act: async (machine) => {
      machine.accounts.addAccount(machine.auth);
      await machine.until("waitPhoneNumber");
      await machine.auth.submitPhone(withPassword);
      await machine.auth.submitCode("12345");
      await machine.until("waitPassword");
      expect(machine.accounts.returnAccountName).toBe(machine.accounts.accounts[1]?.name);
      machine.accounts.cancelAddAccount(machine.auth);
      await machine.until("ready");
      expect(machine.accounts.activeSlot).toBe(1);
    },
    possible: [[anna, boris]],
  },
  switching: {
    before: [anna, boris],
    act: async (machine) => {
      machine.accounts.switchTo(0, machine.auth);
      await machine.until("ready");
    },
    possible: [[anna, boris]],
  },
  "removing the active account": {
    before: [anna, boris],
    act: (machine) => machine.accounts.removeAccount(1, machine.auth),
    possible: [[anna, boris], [anna]],
  },
  "removing the only account": {
    before: [anna],
    act: (machine) => machine.accounts.removeAccount(0, machine.auth),
    possible: [[anna], []],
  },
  "logging out the active account": {
    before: [anna, boris, clara],
    act: async (machine) => {
      machine.accounts.switchTo(1, machine.auth);
      await machine.until("ready");
      await machine.accounts.logOutAccount(machine.accounts.activeSlot, machine.auth);
      expect(machine.accounts.activeSlot).toBe(2);
    },
    possible: [
      [anna, boris, clara],
      [anna, clara],
    ],
  },
  "logging out the only account": {
    before: [anna],
    act: async (machine) => {
      await machine.accounts.logOutAccount(machine.accounts.activeSlot, machine.auth);
      await machine.until("waitPhoneNumber");
      expect(await machine.backups.listBackups()).toEqual([]);
    },
    possible: [[anna], []],
  },
  "bringing a removed account back in place of a login": {
    before: [anna],
    act: async (machine) => {
      await machine.accounts.removeAccount(0, machine.auth);
      const [backup] = await machine.backups.listRestorableBackups();
      await machine.backups.restore(backup!);
      await machine.accounts.adoptRestoredAccount(machine.auth);
      expect(await machine.backups.listRestorableBackups()).toEqual([]);
    },
    possible: [[anna], [], [anna]],
  },
  "bringing an account back instead of adding one": {
    before: [anna, boris],
    act: async (machine) => {
      const backups = await machine.backups.listBackups();
      await machine.accounts.removeAccount(1, machine.auth);
      machine.accounts.addAccount(machine.auth);
      await machine.until("waitPhoneNumber");
      await machine.backups.restore(backups[0]!);
      await machine.accounts.adoptRestoredAccount(machine.auth);
    },
    possible: [[anna, boris], [anna], [anna, boris]],
  },
  "replacing a session whose account has a password": {
    before: [withPassword],
    act: async (machine) => {
      const fresh = await machine.accounts.createFreshSessionFromRestoredSlot(0, machine.auth);
      expect(fresh.requiresInteractiveLogin).toBe(true);
      await machine.until("waitPassword");
      await machine.auth.submitPassword("lighthouse");
      await expect.poll(() => machine.client.configuredSlots).toEqual([1]);
      await machine.accounts.refresh();
    },
    possible: [[withPassword, withPassword], [withPassword]],
  },
};

describe("a program that is killed at any moment finds every signed-in account and no half-made one", () => {
  it.each(Object.entries(cases))("%s", async (_, { before, act, possible }) => {
    const machine = await Machine.start(before.length > 0 ? await withAccounts(...before) : undefined);
    const start = machine.history.length;
    await act(machine);
    expect(phonesOf(machine)).toEqual(possible.at(-1));
    machine.kill();

    for (const disk of distinct(machine.history.slice(start))) {
      const again = await Machine.start(disk);
      const found = phonesOf(again);
      expect(possible).toContainEqual(found);
      expect(again.client.configuredSlots).toHaveLength(Math.max(1, found.length));
      expect(again.accounts.pendingSlot).toBeNull();
      const kept = slotsWithData(again.history.at(-1) ?? disk);
      expect(again.client.configuredSlots).toEqual(expect.arrayContaining(kept));
      await again.until(found.length > 0 ? "ready" : "waitPhoneNumber");
      again.kill();
    }
  });
});

/** A login that nobody can get to would stay on the disk for ever. */
function slotsWithData({ files }: Disk): number[] {
  const slots = Object.keys(files).map((path) => /tdlib\/account-(\d+)\//.exec(path)?.[1]);
  return [...new Set(slots.filter((slot) => slot !== undefined).map(Number))];
}

/** Without what differs only in the contents of files. */
function distinct(disks: readonly Disk[]): Disk[] {
  const keyOf = ({ preferences, files }: Disk) =>
    JSON.stringify([preferences, Object.entries(files).map(([path, bytes]) => [path, bytes.length])]);
  return [...new Map(disks.map((disk) => [keyOf(disk), disk])).values()];
}

/** What somebody does who waits for no answer, and then signs in as Clara. */
const hasty: Record<string, (machine: Machine) => void> = {
  "logs out and adds an account": ({ accounts, auth }) => {
    void accounts.logOutAccount(1, auth);
    accounts.addAccount(auth);
  },
  "adds an account, gives that up and adds one again": ({ accounts, auth }) => {
    void accounts.logOutAccount(1, auth);
    accounts.addAccount(auth);
    accounts.cancelAddAccount(auth);
    accounts.addAccount(auth);
  },
  "taps twice on adding": ({ accounts, auth }) => {
    void accounts.logOutAccount(1, auth);
    accounts.addAccount(auth);
    accounts.addAccount(auth);
  },
};

describe("who logs out, and doesn't wait for Telegram,", () => {
  const slow = { logOut: { takes: 200 } } as const;

  it.each(Object.entries(hasty))("%s: the new one stays before them", async (_, act) => {
    const machine = await Machine.start(await withAccounts(anna, boris), undefined, slow);
    act(machine);
    const { activeSlot } = machine.accounts;
    await expect.poll(() => machine.client.configuredSlots).toEqual([0, activeSlot]);
    expect(machine.accounts.returnAccountName).toBe(machine.accounts.accounts[0]?.name);
    await machine.signIn(clara);
    expect(machine.accounts.activeSlot).toBe(activeSlot);
    expect(phonesOf(machine)).toEqual([anna, clara]);
    machine.kill();
  });

  it.each<[string, (machine: Machine) => void]>([
    ["logs out the next one, too", ({ accounts, auth }) => void accounts.logOutAccount(2, auth)],
    ["removes the next one", ({ accounts, auth }) => void accounts.removeAccount(2, auth)],
    [
      "adds none after all",
      ({ accounts, auth }) => {
        accounts.addAccount(auth);
        void accounts.logOutAccount(2, auth);
        accounts.cancelAddAccount(auth);
      },
    ],
    [
      "goes back to what is on its way out",
      ({ accounts, auth }) => {
        void accounts.removeAccount(2, auth);
        accounts.switchTo(1, auth);
      },
    ],
  ])("and %s, is in the account that is left", async (_, act) => {
    const disk = await withAccounts(anna, boris, clara);
    const machine = await Machine.start(disk, undefined, slow);
    machine.accounts.switchTo(1, machine.auth);
    void machine.accounts.logOutAccount(1, machine.auth);
    expect(machine.accounts.activeSlot).toBe(2);
    act(machine);
    await expect.poll(() => machine.client.configuredSlots).toEqual([0]);
    expect(machine.accounts.activeSlot).toBe(0);
    await machine.until("ready");
    machine.kill();
  });
});

it("who adds an account while the others are being opened can still give that up", async () => {
  const machine = await Machine.start(await withAccounts(anna, boris), ({ client, accounts, auth }) => {
    void client.whenStarted.then(() => delay(0)).then(() => accounts.addAccount(auth));
  });
  expect(machine.accounts.pendingSlot).toBe(2);
  machine.accounts.cancelAddAccount(machine.auth);
  await machine.until("ready");
  expect(machine.accounts.activeSlot).toBe(1);
  machine.kill();
});

it("forgets an account that another device logged out, and its saved session", async () => {
  const machine = await Machine.start(await withAccounts(anna, boris));
  const saved = async () => (await machine.backups.listBackups()).length;
  expect(await saved()).toBe(2);
  await machine.client.queryTo({ "@type": "logOut" }, machine.client.clientId(0)!);
  await expect.poll(() => phonesOf(machine)).toEqual([boris]);
  expect(machine.client.configuredSlots).toEqual([1]);
  expect(await saved()).toBe(1);
  machine.kill();
});

it("says whose session was ended while the program was closed", async () => {
  const disk = await withAccounts(anna, boris);
  const news: LogOutNews[] = [];
  const machine = await Machine.start(disk, ({ client, accounts }) => {
    accounts.logOutNews.listen((one) => void news.push(one));
    client.accountOpened.listen((td) =>
      td.updates.listen((update) => {
        if (td.slot !== 0 || update["@type"] !== "updateAuthorizationState") return;
        // Telegram refuses the session as soon as it is used.
        if (update.authorization_state["@type"] === "authorizationStateReady")
          void td.query({ "@type": "logOut" });
      }),
    );
  });
  await expect.poll(() => news).toEqual([{ kind: "endedElsewhere", name: "Mara Lindqvist", words: [] }]);
  machine.kill();
});

it("doesn't say whose session was ended when no other is left: the machine may be somebody else's by now", async () => {
  const machine = await Machine.start(await withAccounts(anna, boris));
  const news: LogOutNews[] = [];
  machine.accounts.logOutNews.listen((one) => void news.push(one));
  for (const slot of [1, 0])
    void machine.client.queryTo({ "@type": "logOut" }, machine.client.clientId(slot)!);
  await expect.poll(() => news).toEqual([{ kind: "endedElsewhere", name: undefined, words: [] }]);
  machine.kill();
});

it("shows the new name of an account that isn't the active one", async () => {
  const machine = await Machine.start(await withAccounts(anna, boris));
  const name = { "@type": "setName", first_name: "Annabel", last_name: "" } as const;
  await machine.client.queryTo(name, machine.client.clientId(0)!);
  await expect.poll(() => machine.accounts.accounts[0]?.name).toBe("Annabel");
  machine.kill();
});
