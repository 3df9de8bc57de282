import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { describeOutcomes } from "./describeOutcomes.ts";

const castle = { latitude: 38.7139, longitude: -9.1334 };
/** The pixels of the whole world's map where the program shows it first, and in how many colours its pictures say where. */
const worldSide = 256 * 2 ** 16;
const coloured = 256 * 16;

/** Where a place is on that map, counted from the left and from the top. */
function pointOn({ lat, long }: { lat: number; long: number }) {
  const sine = Math.sin((lat * Math.PI) / 180);
  const down = 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI);
  return [(0.5 + long / 360) * worldSide, down * worldSide].map((pixel) => Math.round(pixel) % coloured);
}

/** What the picture of the map says of a point of the page. */
async function pointSeen(page: Page, x: number, y: number): Promise<number[]> {
  const clip = { x, y, width: 1, height: 1 };
  const picture = (await page.screenshot({ clip })).toString("base64");
  const [red = 0, green = 0, blue = 0] = await page.evaluate(async (data) => {
    const image = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob());
    const canvas = new OffscreenCanvas(1, 1).getContext("2d")!;
    canvas.drawImage(image, 0, 0);
    return [...canvas.getImageData(0, 0, 1, 1).data];
  }, picture);
  return [Math.floor(blue / 16) * 256 + red, (blue % 16) * 256 + green];
}

describeOutcomes("places", ({ ana, ben, chat, write }) => {
  const sent = () => {
    const media = ben.account
      .chatOf({ _: "inputPeerUser", user_id: ana.account.me, access_hash: 0 })
      .messages.at(-1)?.media;
    return media?._ === "messageMediaGeo" && media.geo._ === "geoPoint" ? media.geo : undefined;
  };

  it("are sent as the pin stands on the map", async () => {
    const { page } = ana.user;
    await page.context().grantPermissions(["geolocation"]);
    await page.context().setGeolocation(castle);
    await ana.user.open("Ben Bauer");
    await page.getByRole("button", { name: "More" }).last().click();
    await page.getByRole("button", { name: "Location" }).click();
    await page.getByText("12, Castle Street, Castelo, Lisbon, 1100-129, Portugal").waitFor();

    const map = (await page.getByRole("application").boundingBox())!;
    const [x, y] = [map.x + map.width / 2, map.y + map.height / 2];
    await page.mouse.move(x + 60, y + 100);
    await page.mouse.down();
    await page.mouse.move(x - 90, y + 35, { steps: 10 });
    // Else it would slide on.
    await page.waitForTimeout(200);
    await page.mouse.up();
    await page.getByText("Drag the map to choose").waitFor();
    // The pin itself lies over its tip.
    const [right = 0, down = 0] = await pointSeen(page, x + 40, y + 40);
    await page.getByRole("button", { name: "Send", exact: true }).last().click();
    await expect.poll(sent).toBeDefined();
    const [sentRight = 0, sentDown = 0] = pointOn(sent()!);
    expect(Math.abs(right - 40 - sentRight)).toBeLessThan(3);
    expect(Math.abs(down - 40 - sentDown)).toBeLessThan(3);
  });

  it("open on a map, with the address in the reader’s language", async () => {
    const { page } = ben.user;
    const geo = { _: "geoPoint", lat: castle.latitude, long: castle.longitude, access_hash: 5 } as const;
    write(chat, "", { media: { _: "messageMediaGeoLive", geo, period: 900 } });
    await ben.user.open("Ana Lima");
    await ben.user.bubbles.last().getByRole("button", { name: "Location" }).click();
    await page.getByRole("heading", { name: "Castle Street" }).waitFor();
    const [asked] = ben.program.web.askedOf("geocoding");
    expect(Object.fromEntries(asked!.query)).toMatchObject({
      lat: "38.713900",
      lon: "-9.133400",
      "accept-language": "en",
    });
    const map = (await page.getByRole("application").boundingBox())!;
    const middle = () => pointSeen(page, map.x + map.width / 2 + 40, map.y + map.height / 2 + 40);
    const [right = 0, down = 0] = pointOn(geo);
    await expect
      .poll(async () => {
        const [seenRight = 0, seenDown = 0] = await middle();
        return Math.hypot(seenRight - 40 - right, seenDown - 40 - down);
      })
      .toBeLessThan(4);
    await page.getByRole("button", { name: "Back" }).last().click();
  });

  it("with a name show it, and ask nobody for their address", async () => {
    const { page, bubbles } = ben.user;
    const geo = { _: "geoPoint", lat: 41.1, long: -8.6, access_hash: 5 } as const;
    const venue = {
      title: "Café “O Bairro”, Lda.",
      address: "Rua 1, Porto",
      provider: "foursquare",
      venue_id: "1",
      venue_type: "",
    };
    write(chat, "", { media: { _: "messageMediaVenue", geo, ...venue } });
    const before = ben.program.web.askedOf("geocoding").length;
    await bubbles
      .last()
      .getByRole("button", { name: /O Bairro”, Lda\. Rua 1, Porto/ })
      .click();
    await page.getByRole("heading", { name: "Café “O Bairro”, Lda." }).waitFor();
    expect(ben.program.web.askedOf("geocoding").length).toBe(before);
  });
});
