/*
 * Checks the real library before and at sign-in. One group asks for things that need no account
 * and sees options and proxies survive a restart. The other puts a session string into the
 * database file before the library starts, and reads the same string back from the file that the
 * library has since used. The last test shows which form of that file makes the library's process
 * end, and that an import doesn't have it.
 */
import { readFileSync, rmSync, writeFileSync } from "node:fs";
import { expect, it } from "vitest";
import { encodeEvent } from "../../host/tdlib/binlog/BinlogEvent.ts";
import { encodeTlString } from "../../host/tdlib/binlog/tlString.ts";
import { exportSessionString, importSessionString } from "../../host/tdlib/sessionStrings.ts";
import type { $Function } from "../../protocol/generated/td.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { seeded, sessionString } from "./seededAccount.ts";
import { withLibrary } from "./withLibrary.ts";

const socks = { "@type": "proxyTypeSocks5", username: "user", password: "word" } as const;
const proxy = { "@type": "proxy", server: "127.0.0.1", port: 1080, type: socks } as const;

/** Requests that need no account, and what of the answer the program relies on. */
const answers: [$Function, object][] = [
  [
    { "@type": "getTextEntities", text: "@durov #tag https://example.org a@b.de" },
    {
      entities: [
        { offset: 0, length: 6, type: { "@type": "textEntityTypeMention" } },
        { offset: 7, length: 4, type: { "@type": "textEntityTypeHashtag" } },
        { offset: 12, length: 19, type: { "@type": "textEntityTypeUrl" } },
        { offset: 32, length: 6, type: { "@type": "textEntityTypeEmailAddress" } },
      ],
    },
  ],
  [
    {
      "@type": "parseMarkdown",
      text: { "@type": "formattedText", text: "🙂 **b** [l](https://a.de)", entities: [] },
    },
    {
      text: "🙂 b l",
      entities: [
        { offset: 3, length: 1, type: { "@type": "textEntityTypeBold" } },
        { offset: 5, length: 1, type: { "@type": "textEntityTypeTextUrl", url: "https://a.de/" } },
      ],
    },
  ],
  [
    { "@type": "getInternalLinkType", link: "https://t.me/durov/12" },
    { "@type": "internalLinkTypeMessage", url: "tg://resolve?domain=durov&post=12" },
  ],
  [
    { "@type": "getInternalLinkType", link: "tg://resolve?domain=abc_de&start=x" },
    { "@type": "internalLinkTypeBotStart", bot_username: "abc_de", start_parameter: "x" },
  ],
  [
    { "@type": "getPhoneNumberInfo", phone_number_prefix: "4917" },
    { country: { country_code: "DE", calling_codes: ["49"] }, formatted_phone_number: "17" },
  ],
  [{ "@type": "getCountryFlagEmoji", country_code: "DE" }, { text: "🇩🇪" }],
];

describeLibrary("the real library, signed out", () => {
  it("asks for a phone number and answers what needs no account", () =>
    withLibrary(async (td) => {
      expect(await td.start()).toEqual({ "@type": "authorizationStateWaitPhoneNumber" });
      // Only the listed fields are compared, but arrays must match in length. Entity offsets count
      // UTF-16 units: in "🙂 b l" the emoji takes units 0 and 1 and the space 2, so the b is at 3
      // and the l at 5.
      for (const [request, answer] of answers) expect(await td.query(request)).toMatchObject(answer);
      const { countries } = await td.query({ "@type": "getCountries" });
      expect(countries).toContainEqual(
        expect.objectContaining({ country_code: "CH", calling_codes: ["41"] }),
      );
      await expect(td.query({ "@type": "getMe" })).rejects.toMatchObject({
        code: 401,
        message: "Unauthorized",
      });
    }));

  it("keeps options and proxies", () =>
    withLibrary(async (td) => {
      await td.start();
      const value = { "@type": "optionValueInteger", value: "5" } as const;
      // TDLib leaves names that begin with x to the application. The integer is a string because
      // 64-bit numbers travel as strings in its JSON.
      await td.query({ "@type": "setOption", name: "x_mine", value });
      const added = await td.query({ "@type": "addProxy", proxy, enable: true });
      expect(added).toMatchObject({ "@type": "addedProxy", is_enabled: true, proxy });
      await td.restart();
      expect(await td.query({ "@type": "getOption", name: "x_mine" })).toEqual(value);
      const time = await td.query({ "@type": "getOption", name: "unix_time" });
      // An empty option has no value, so the expression becomes false, then 0, and the difference
      // from the present is far too large to pass.
      expect(Math.abs(Number("value" in time && time.value) - Date.now() / 1000)).toBeLessThan(60);
      expect(await td.query({ "@type": "getProxies" })).toMatchObject({
        proxies: [{ id: added.id, is_enabled: true, proxy }],
      });
    }));
});

describeLibrary("a session string in the real library", () => {
  it("signs the account in, and comes out of the library's own file again", () =>
    withLibrary(async (td) => {
      // The file has to be in place before the start, since the library reads its sign-in state
      // from there.
      importSessionString(sessionString, td.databaseFile);
      expect(await td.start()).toEqual({ "@type": "authorizationStateReady" });
      // Reads the file anew on each call, so the second comparison sees what the restart has made
      // of it. The number 12345 is the API id that the session string was made with.
      const exported = () => exportSessionString(td.databaseFile, 12345, seeded.me.id);
      expect(exported()).toBe(sessionString);
      expect(await td.restart()).toEqual({ "@type": "authorizationStateReady" });
      expect(exported()).toBe(sessionString);
    }));

  it("never has the form that ends the library's process", () =>
    withLibrary(async (td) => {
      const data = encodeTlString("auth");
      const malformed = encodeEvent({ id: 1n, type: 0x2a280000, flags: 0, data });
      importSessionString(sessionString, td.databaseFile);
      // Compares just two bytes at the head of the file, within its first event.
      const typeOf = (file: Buffer) => file.subarray(14, 16);
      expect(typeOf(readFileSync(td.databaseFile))).not.toEqual(typeOf(malformed));
      rmSync(td.databaseFile);
      writeFileSync(td.databaseFile, malformed);
      // The counter-check: the form compared above really does stop the library from starting.
      await expect(td.start()).rejects.toThrow("The library's process ended");
    }));
});
