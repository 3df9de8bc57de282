import { randomBytes } from "node:crypto";
import {
  closeSync,
  existsSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  openSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  unlinkSync,
  writeFileSync,
} from "node:fs";
import { mkdtemp } from "node:fs/promises";
import { homedir, tmpdir } from "node:os";
import { dirname, join, resolve } from "node:path";
import { demoPrefix } from "../protocol/demoPrefix.ts";
import { PlainError } from "./PlainError.ts";
import { snapFolder } from "./window/browser.mjs";

const temporaryLifeMs = 7 * 24 * 60 * 60 * 1000;
/** Sounds and films that were converted to be played: each run does so anew. */
const converted = /^(sound|film)-/;
/** In bytes, as file systems count them. */
const longestName = 255;

/** Where everything lies that the program keeps on this machine. Private to the user. */
export class DataDirectory {
  readonly root: string;
  /** Memory sticks mostly have none, and a browser locks its profile with one. */
  private readonly hasLinks: boolean;

  constructor(
    root: string,
    /** Then it is deleted when the program ends. */
    readonly isDemo = false,
  ) {
    this.root = resolve(root);
    try {
      for (const directory of [this.root, this.support, this.documents, this.temporary])
        mkdirSync(directory, { recursive: true, mode: 0o700 });
      // Directories can be there on a disk that is full or can only be read.
      const trial = join(this.temporary, `trial-${process.pid}`);
      writeFileSync(trial, "1");
      rmSync(trial);
      this.hasLinks = canLink(trial);
      // Who once started the program as root, or copied its files as such, finds some that aren't theirs.
      for (const file of [this.nameFile, this.hostFile, this.hostLock, this.libraryLock, this.libraryLog])
        if (existsSync(file)) closeSync(openSync(file, "r+"));
    } catch (error) {
      throw new PlainError(`The data directory ${this.root} can't be used: ${(error as Error).message}`);
    }
  }

  static get defaultRoot(): string {
    return join(process.env.XDG_DATA_HOME || join(homedir(), ".local/share"), "zelk");
  }

  static forDemo(): DataDirectory {
    return new DataDirectory(mkdtempSync(join(tmpdir(), "zelk-demo-")), true);
  }

  /**
   * Tells browsers one directory from another, and nothing else about it: what they keep is for all that were ever at
   * the same port.
   */
  get name(): string {
    const { nameFile } = this;
    const known = existsSync(nameFile) ? readFileSync(nameFile, "utf8") : "";
    if (known) return known;
    const name = (this.isDemo ? demoPrefix : "") + randomBytes(8).toString("hex");
    writeFileSync(nameFile, name, { mode: 0o600 });
    return name;
  }

  private get nameFile(): string {
    return join(this.root, "name");
  }

  /** Accounts and caches. */
  get support(): string {
    return join(this.root, "support");
  }

  /** What the user may want to keep. */
  get documents(): string {
    return join(this.root, "documents");
  }

  get temporary(): string {
    return join(this.root, "temporary");
  }

  get preferencesFile(): string {
    return join(this.root, "preferences.json");
  }

  /** For what the window's browser reads and writes. */
  get browserFolder(): string {
    const folder = snapFolder() ?? (this.hasLinks ? null : dirname(DataDirectory.defaultRoot));
    return folder ? join(folder, `zelk-${this.name}`) : this.root;
  }

  /** The browser's own profile for the program's window. */
  get windowProfile(): string {
    return join(this.browserFolder, "window");
  }

  /** Leads that window into the program. */
  get entryPage(): string {
    return join(this.browserFolder, "open.html");
  }

  /** Tells a second start how to reach the host that runs. */
  get hostFile(): string {
    return join(this.root, "host.json");
  }

  get hostLock(): string {
    return join(this.root, "host.lock");
  }

  /** Held by the process that has the accounts' databases open. */
  get libraryLock(): string {
    return join(this.root, "library.lock");
  }

  get libraryLog(): string {
    return join(this.root, "library.log");
  }

  /** What the library said before it last crashed. Each page begins a new log. */
  get libraryCrashLog(): string {
    return join(this.root, "library.crash.log");
  }

  /**
   * A path for a file that will be sent. Its folder is private and its own: files of one name stay apart, and each
   * arrives under its name, without what the library would cut off or let through unseen. Fails for what can't be the
   * name of a file in a folder: what is deleted with that folder later lies in it.
   */
  async newUpload(name: string): Promise<string> {
    // biome-ignore lint/suspicious/noControlCharactersInRegex: names can hold them
    const clean = name.replace(/[\\\u0000-\u001f\u007f]/g, "_");
    if (/^\.{0,2}$|\//.test(clean) || Buffer.byteLength(clean) > longestName)
      throw new PlainError(`No file can be called "${name.slice(0, 100)}"`);
    return join(await mkdtemp(join(this.temporary, "upload-")), clean);
  }

  /** Messages of an earlier run may still be sent from there, but hardly after so long unless the page remembers them. */
  removeOldTemporary(): void {
    const { preferencesFile } = this;
    const remembered = existsSync(preferencesFile) ? readFileSync(preferencesFile, "utf8") : "";
    for (const name of readdirSync(this.temporary)) {
      if (remembered.includes(name)) continue;
      const entry = join(this.temporary, name);
      const isOld = converted.test(name) || lstatSync(entry).mtimeMs < Date.now() - temporaryLifeMs;
      try {
        if (isOld) rmSync(entry, { recursive: true, force: true });
      } catch (error) {
        // It is another user's, and in nobody's way.
        console.warn((error as Error).message);
      }
    }
  }
}

function canLink(trial: string): boolean {
  try {
    symlinkSync("nowhere", trial);
    // In some versions of Node.js `rmSync` leaves a link to nowhere.
    unlinkSync(trial);
    return true;
  } catch {
    return false;
  }
}
