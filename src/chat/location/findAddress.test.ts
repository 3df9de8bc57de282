import { expect, it } from "vitest";
import type { HttpRequest } from "../../platform/Platform.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import { findAddress, shortAddress } from "./findAddress.ts";

const location = { latitude: 39.9087, longitude: 116.3975 };

async function asked(body: string) {
  const requests: HttpRequest[] = [];
  const platform = createTestPlatform({
    http: (request) => {
      requests.push(request);
      return { status: 200, bytes: new TextEncoder().encode(body) };
    },
  });
  return { address: await findAddress(location, "fr", platform), url: requests[0]!.url };
}

it("asks in the program's language and takes only a text for an address", async () => {
  const { address, url } = await asked('{"display_name": " Tiananmen, Pékin "}');
  expect(address).toBe("Tiananmen, Pékin");
  expect(url).toContain("/reverse?format=jsonv2&lat=39.908700&lon=116.397500&accept-language=fr&zoom=18");
  for (const body of ["{}", '{"display_name": 5}', '{"display_name": " "}'])
    expect((await asked(body)).address).toBeUndefined();
});

it.each([
  ["天安门，东城区，北京市", "天安门"],
  ["9, Harbour Street, Gothenburg", "Harbour Street"],
  ["Harbour", "Harbour"],
  ["17", "17"],
])("%s is called %s", (address, name) => {
  expect(shortAddress(address)).toBe(name);
});
