import { type Coords, type DoneCallback, GridLayer } from "leaflet";
import type { WebServices } from "../../platform/WebServices.ts";
import { mapUserAgent } from "./mapUserAgent.ts";

/** The pictures that a map is made of. The host fetches them: the page itself may ask no other server. */
export class TileLayer extends GridLayer {
  constructor(
    private readonly baseUrl: string,
    private readonly http: WebServices,
  ) {
    super({ maxZoom: 19 });
  }

  protected override createTile({ x, y, z }: Coords, done: DoneCallback): HTMLElement {
    const tile = document.createElement("img");
    tile.alt = "";
    this.load(tile, `${this.baseUrl}/${z}/${x}/${y}.png`).then(
      () => done(undefined, tile),
      (error) => done(error, tile),
    );
    return tile;
  }

  private async load(tile: HTMLImageElement, url: string): Promise<void> {
    const headers = { "user-agent": mapUserAgent };
    const bytes = await this.http.bytes({
      door: "maps",
      url,
      headers,
      timeoutMs: 10_000,
      maxBytes: 1024 * 1024,
    });
    tile.src = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>]));
    try {
      await tile.decode();
    } finally {
      URL.revokeObjectURL(tile.src);
    }
  }
}
