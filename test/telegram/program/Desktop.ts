import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";

/** The desktop around a program: it takes what the program wants to have opened by another one, and only remembers it. */
export class Desktop {
  readonly environment: Readonly<Record<string, string>>;
  private readonly list: string;

  constructor(folder: string) {
    mkdirSync(folder, { recursive: true });
    this.list = join(folder, "opened");
    writeFileSync(join(folder, "xdg-open"), `#!/bin/sh\nprintf '%s\\n' "$1" >> '${this.list}'\n`, {
      mode: 0o755,
    });
    this.environment = { PATH: `${folder}:${process.env.PATH}` };
  }

  /** Paths and addresses, the newest last. */
  get opened(): readonly string[] {
    return existsSync(this.list) ? readFileSync(this.list, "utf8").split("\n").slice(0, -1) : [];
  }
}
