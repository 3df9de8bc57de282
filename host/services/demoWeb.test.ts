import { expect, test } from "vitest";
import { buildSettings } from "../../protocol/BuildSettings.ts";
import type { HttpRequest } from "../../protocol/HostServices.ts";
import { demoWeb } from "./demoWeb.ts";

test("the demo has maps with addresses, and asks no server but this machine's", async () => {
  const asked: string[] = [];
  const web = async ({ url }: HttpRequest) => {
    asked.push(url);
    return { status: 200, bytes: new Uint8Array() };
  };
  const { "http.request": request } = demoWeb(
    { ...buildSettings, mapTileUrl: "https://maps.example", geocodingUrl: "https://places.example" },
    { "http.request": web },
  );
  const ask = (url: string) => request({ door: "maps", url, maxBytes: 1000 });
  const { bytes } = await ask("https://maps.example/16/3/4.png");
  expect([...bytes.subarray(0, 2)]).toEqual([0xff, 0xd8]);
  const place = await ask("https://places.example/reverse?lat=59.3&lon=18.1");
  expect(JSON.parse(new TextDecoder().decode(place.bytes)).display_name).toContain("Sweden");
  for (const url of ["https://maps.example.org/16/3/4.png", "https://127.0.0.1.example.org/"])
    await expect(ask(url)).rejects.toThrow("nothing leaves");
  await ask("http://127.0.0.1:5000/translate");
  expect(asked).toEqual(["http://127.0.0.1:5000/translate"]);
});
