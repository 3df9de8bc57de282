import { expect, test } from "vitest";
import { createSimulator } from "../../simulator/createSimulator.ts";
import { LibrarySession } from "./LibrarySession.ts";

test("in the end only clients that are open are closed", async () => {
  const closed: number[] = [];
  let receive: (text: string) => void = () => {};
  let created = 0;
  const session = new LibrarySession(
    {
      createClientId: () => ++created,
      // As the library does: a client reports only once that it closed.
      send: (clientId, request) => {
        if (!request.includes('"close"') || closed.includes(clientId)) return;
        closed.push(clientId);
        const state = { "@type": "authorizationStateClosed" };
        const update = { "@type": "updateAuthorizationState", authorization_state: state };
        receive(JSON.stringify({ ...update, "@client_id": clientId }));
      },
      execute: () => null,
      onReceive: (listener) => {
        receive = listener;
      },
      close: () => {},
    },
    undefined,
  );
  session.receive('1 {"@type":"getMe"}\n2 {"@type":"getMe"}\n1 {"@type":"close"}');
  // The page may not know yet, or tidy up.
  session.receive('1 {"@type":"close"}');
  const start = performance.now();
  await session.finish();
  expect(closed).toEqual([1, 2]);
  expect(performance.now() - start).toBeLessThan(3000);
});

test("whoever asks before there is a client hears that there is none", async () => {
  const session = new LibrarySession(createSimulator(), undefined);
  const answer = new Promise<string>((resolve) => session.attach(resolve));
  session.receive('0 {"@type":"getMe","@extra":"early"}');
  expect(JSON.parse(await answer)).toMatchObject({ "@type": "error", "@extra": "early" });
});
