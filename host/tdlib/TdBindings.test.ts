import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { TdBindings } from "./TdBindings.ts";

const folder = mkdtempSync(join(tmpdir(), "zelk-bindings-"));
afterAll(() => rmSync(folder, { recursive: true }));

const required = `
  int td_create_client_id(void) { return 7; }
  void td_send(int client, const char *text) {}
  const char *td_receive(double wait) { return 0; }
  const char *td_execute(const char *text) { return text[0] == '{' ? text : 0; }
`;

/** Session functions whose answers begin with the prefix that they were found under. */
function sessionFunctions(prefix: string, lastError = `"${prefix} failed"`): string {
  return `
    #include <stdio.h>
    #include <string.h>
    static char answer_${prefix}[200];
    const char *td_${prefix}_export_session_string(const char *path, int api, int zero, long long user) {
      if (strcmp(path, "/absent") == 0) return 0;
      snprintf(answer_${prefix}, 200, "${prefix} %s %d %d %lld", path, api, zero, user);
      return answer_${prefix};
    }
    int td_${prefix}_import_session_string(const char *text, const char *path) { return strcmp(text, "good"); }
    const char *td_${prefix}_last_error(void) { return ${lastError}; }
  `;
}

function open(name: string, source: string): TdBindings {
  const library = join(folder, `${name}.so`);
  writeFileSync(`${library}.c`, source);
  execFileSync("gcc", ["-shared", "-fPIC", "-o", library, `${library}.c`]);
  return TdBindings.open(library);
}

test("serves all requests of a library without session functions", () => {
  const bindings = open("plain", required);
  expect(bindings.createClientId()).toBe(7);
  expect(bindings.execute('{"text":"é😀"}')).toBe('{"text":"é😀"}');
  expect(bindings.execute("")).toBeNull();
  expect(bindings.hasSessionStrings).toBe(false);
  expect(() => bindings.exportSessionString("/a", 1, 2)).toThrow(
    "TDLib session string export is unavailable",
  );
  expect(() => bindings.importSessionString("good", "/a")).toThrow(
    "TDLib session string import is unavailable",
  );
});

test.each([
  { library: "older", prefixes: ["tovrel"], used: "tovrel" },
  { library: "both", prefixes: ["tovrel", "zelk"], used: "zelk" },
])("finds the session functions under $used names in the $library library", ({ library, prefixes, used }) => {
  const bindings = open(library, required + prefixes.map((prefix) => sessionFunctions(prefix)).join(""));
  expect(bindings.exportSessionString("/tdlib/td.binlog", 12, 5_000_000_000)).toBe(
    `${used} /tdlib/td.binlog 12 0 5000000000`,
  );
  expect(() => bindings.exportSessionString("/absent", 12, 5)).toThrow(`${used} failed`);
  expect(() => bindings.importSessionString("good", "/a")).not.toThrow();
  expect(() => bindings.importSessionString("bad", "/a")).toThrow(`${used} failed`);
});

test("names a failure that the library doesn't explain", () => {
  const bindings = open("silent", required + sessionFunctions("zelk", "0"));
  expect(() => bindings.exportSessionString("/absent", 1, 2)).toThrow(
    "Unknown TDLib session string export error",
  );
  expect(() => bindings.importSessionString("bad", "/a")).toThrow(
    "Unknown TDLib session string import error",
  );
});

test("refuses a library that lacks a required function", () => {
  expect(() => open("broken", "int td_create_client_id(void) { return 1; }")).toThrow("td_send");
});
