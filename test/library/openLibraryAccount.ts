/*
 * Joins a test's library client to the program's own account: requests go out through the client,
 * and its updates come back by way of the account's corrections.
 */
import { createAccount } from "../../src/app/accounts/createAccount.ts";
import { nothingBlocked } from "../../src/app/testing/openTestAccounts.ts";
import type { Account } from "../../src/models/Account.ts";
import { PreferenceScope } from "../../src/platform/PreferenceScope.ts";
import { TdAccount } from "../../src/tdlib/TdAccount.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";
import type { TestClient } from "./TestClient.ts";

/** The program's side of an account of the real library, with everything that it has told so far. */
export function openLibraryAccount(client: TestClient): Account {
  const td: TdAccount = new TdAccount(
    {
      // A getter, because td has no value yet while its own constructor's arguments are made.
      get shownAccount() {
        return td;
      },
      queryTo: (request) => client.query(request),
      execute: (request) => client.query(request),
      tellLocally: (update) => td.hear(update),
    },
    1,
    0,
    PreferenceScope.inMemory(),
  );
  const account = createAccount(td, nothingBlocked);
  const hear = (object: TdObject) => {
    for (const update of td.correct(object as TdUpdate)) td.hear(update);
  };
  // The account exists by now, so it can hear what the client has kept. Replay and listening
  // follow without a pause, so no update falls between them or overtakes an older one.
  for (const update of client.takeUpdates()) hear(update);
  client.updates.listen(hear);
  return account;
}
