import { parseArgs } from "node:util";
import { PlainError } from "./PlainError.ts";

export interface HostOptions {
  readonly window: boolean;
  /** The usual one when not given; 0 takes any free one, this time only. */
  readonly port?: number;
  readonly data?: string;
  /** Puts the simulator in the library's place, with these options. */
  readonly simulator?: Readonly<Record<string, unknown>>;
}

/** The start-up options that are for trying the program out: `npm run demo -- --answers "0-2s"`. */
function readSimulator({ simulator, answers }: { simulator?: string; answers?: string }) {
  if (simulator !== undefined) return { ...JSON.parse(simulator), ...(answers && { answers }) };
  if (answers !== undefined)
    throw new PlainError('--answers is for the simulated Telegram of "npm run demo".');
}

export function parseOptions(args: string[]): HostOptions {
  const { values } = readArgs(args);
  const port = values.port === undefined ? undefined : Number(values.port);
  if (port !== undefined && !(Number.isInteger(port) && port >= 0 && port < 65_536))
    throw new PlainError(`"${values.port}" is no port.`);
  if (values.data === "") throw new PlainError("--data names no folder.");
  return {
    window: !values["no-window"],
    port,
    data: values.data,
    simulator: readSimulator(values),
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
        answers: { type: "string" },
      },
    });
  } catch (error) {
    throw new PlainError(
      `${(error as Error).message.split(". ")[0]}. After "npm start --" there may be --no-window, --port N and --data DIR.`,
    );
  }
}
