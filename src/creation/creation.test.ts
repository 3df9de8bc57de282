import { beforeEach, expect, it, vi } from "vitest";
import { openTestAccounts } from "../app/testing/openTestAccounts.ts";
import { Deferred } from "../base/Deferred.ts";
import type { Account } from "../models/Account.ts";
import type { TdObject } from "../tdlib/TdObject.ts";
import type { ScriptedBindings } from "../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { ChannelAddress } from "./ChannelAddress.ts";

let library: ScriptedBindings;
let account: Account;
const refusal = (message: string) => ({ "@type": "error", code: 400, message });

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  account = openTestAccounts(started.client).active;
});

it("makes one group for two clicks, and tells what it lacks", async () => {
  const { group } = account.newChats;
  group.change({ title: "Picnic", photo: "/photo.jpg" });
  library
    .answer("createNewSupergroupChat", { "@type": "chat", id: -9 })
    .answer("setChatPhoto", refusal("PHOTO_INVALID_DIMENSIONS"))
    .answer("addChatMembers", {
      "@type": "failedToAddMembers",
      failed_to_add_members: [{ "@type": "failedToAddMember", user_id: 6 }],
    });
  const [first, second] = await Promise.all([group.create("Picnic", [5, 6]), group.create("Picnic", [5, 6])]);
  expect(library.requests("createNewSupergroupChat")).toHaveLength(1);
  expect(second).toBeUndefined();
  expect(first).toMatchObject({
    chatId: -9,
    photoRefusal: { message: "PHOTO_INVALID_DIMENSIONS" },
    notAdded: [{ userId: 6 }],
  });
  expect(group.form.title).toBe("");
});

it("keeps what was typed when Telegram refuses", async () => {
  const { channel } = account.newChats;
  channel.change({ title: "Birds", description: "One a week" });
  library.answer("createNewSupergroupChat", refusal("CHANNELS_TOO_MUCH"));
  await expect(channel.create("Birds")).rejects.toThrow("CHANNELS_TOO_MUCH");
  expect([channel.form, channel.isBusy]).toEqual([{ title: "Birds", description: "One a week" }, false]);
});

it("judges a username only by the answer for the text that stands there", async () => {
  vi.useFakeTimers();
  const taken = new Deferred<TdObject>();
  library.answer("checkChatUsername", ({ username }) =>
    username === "birds" ? taken.promise : { "@type": "checkChatUsernameResultOk" },
  );
  const address = new ChannelAddress(account, -9);
  address.choose(true);
  address.setUsername("@birds");
  await vi.advanceTimersByTimeAsync(450);
  address.setUsername("birds2");
  taken.resolve({ "@type": "checkChatUsernameResultUsernameOccupied" });
  await vi.advanceTimersByTimeAsync(0);
  expect(address.state?.kind).toBe("checking");
  await vi.advanceTimersByTimeAsync(450);
  expect(address.state?.kind).toBe("available");
  address.setUsername("@bird");
  expect([address.state?.kind, address.canSave]).toEqual(["unavailable", false]);
  // Telegram wants to be left alone: the name is looked up again by itself.
  library.answer("checkChatUsername", {
    "@type": "error",
    code: 429,
    message: "Too Many Requests: retry after 9",
  });
  address.setUsername("@birds3");
  await vi.advanceTimersByTimeAsync(450);
  expect(address.state?.text).toBe("Too many attempts. Try again in 9 seconds.");
  library.answer("checkChatUsername", { "@type": "checkChatUsernameResultOk" });
  await vi.advanceTimersByTimeAsync(9_450);
  expect(address.state?.kind).toBe("available");
  address.dispose();
  vi.useRealTimers();
});
