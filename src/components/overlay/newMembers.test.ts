import { expect, it } from "vitest";
import { openTestAccounts } from "../../app/testing/openTestAccounts.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { newMembers } from "./newMembers.ts";

it("whom the library could not ask for any more, the next run does", async () => {
  const { client, library } = await startTestClient();
  const account = openTestAccounts(client).active;
  let asked = 0;
  library.answer("addChatMembers", () => {
    asked += 1;
    if (asked === 2) library.lose();
    return asked === 2 ? library.never() : { "@type": "failedToAddMembers", failed_to_add_members: [] };
  });
  const many = Object.fromEntries(Array.from({ length: 25 }, (_, index) => [index + 1, true as const]));
  await newMembers(account, -1001).choose(many);
  expect(Object.keys(newMembers(account, -1001).value)).toHaveLength(25);
});
