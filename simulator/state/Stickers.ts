import type { Files } from "./Files.ts";

export class Stickers {
  constructor(readonly files: Files) {}
}
