import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/** The desktop around a program: it takes what the program wants to have opened by another one, and only remembers it. */
export class Desktop {
  readonly environment: Readonly<Record<string, string>>;
  private readonly list: string;
  private readonly album: string;

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true });
    this.list = join(folder, "opened");
    this.album = join(folder, "Pictures/Zelk");
    writeFileSync(join(folder, "xdg-open"), `#!/bin/sh\nprintf '%s\\n' "$1" >> '${this.list}'\n`, {
      mode: 0o755,
    });
    const home = { HOME: folder, XDG_CONFIG_HOME: join(folder, ".config") };
    this.environment = { PATH: `${folder}:${process.env.PATH}`, ...home };
  }

  /** Paths and addresses, the newest last. */
  get opened(): readonly string[] {
    return existsSync(this.list) ? readFileSync(this.list, "utf8").split("\n").slice(0, -1) : [];
  }

  /** Paths of the pictures that the program saved among the user's own. */
  get savedPictures(): readonly string[] {
    const names = existsSync(this.album) ? readdirSync(this.album) : [];
    const paths = names.filter((name) => !name.startsWith(".")).map((name) => join(this.album, name));
    // The program takes a name with an empty file first.
    return paths.filter((path) => statSync(path).size > 0);
  }
}
