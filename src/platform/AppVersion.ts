import { version } from "../../package.json" with { type: "json" };

const buildNumber = "26072010";

/** Which program this is. */
export class AppVersion {
  static readonly current = new AppVersion(version, buildNumber, import.meta.env.COMMIT ?? "");

  constructor(
    readonly name: string,
    readonly buildNumber: string,
    readonly commit: string,
  ) {}

  get display(): string {
    return [this.name, this.buildNumber, this.commit].filter((part) => part !== "").join("+");
  }
}
