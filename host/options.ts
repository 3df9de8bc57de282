import { parseArgs } from "node:util";
import { PlainError } from "./PlainError.ts";

export interface HostOptions {
  readonly window: boolean;
  /** The last one used when not given; 0 takes any free one. */
  readonly port?: number;
  readonly data?: string;
  /** Puts the simulator in the library's place, with these options. */
  readonly simulator?: Readonly<Record<string, unknown>>;
}

export function parseOptions(args: string[]): HostOptions {
  const { values } = readArgs(args);
  const port = values.port === undefined ? undefined : Number(values.port);
  if (port !== undefined && !(Number.isInteger(port) && port >= 0 && port < 65_536))
    throw new PlainError(`"${values.port}" is no port.`);
  return {
    window: !values["no-window"],
    port,
    data: values.data,
    simulator: values.simulator === undefined ? undefined : JSON.parse(values.simulator),
  };
}

function readArgs(args: string[]) {
  try {
    return parseArgs({
      args,
      options: {
        "no-window": { type: "boolean" },
        port: { type: "string" },
        data: { type: "string" },
        simulator: { type: "string" },
      },
    });
  } catch (error) {
    throw new PlainError(
      `${(error as Error).message.split(". ")[0]}. There are --no-window, --port N and --data DIR.`,
    );
  }
}
