import {
  type BearerService,
  type BuildSettings,
  bearerServices,
  buildSettings,
} from "../../protocol/BuildSettings.ts";
import { PlainError } from "../PlainError.ts";

type Environment = Readonly<Record<string, string | undefined>>;

/** "apiId" becomes "ZELK_API_ID". */
function variableName(name: string): string {
  return `ZELK_${name.replace(/[A-Z]/g, (letter) => `_${letter}`).toUpperCase()}`;
}

export function readBuildSettings(environment: Environment): BuildSettings {
  const entries = Object.entries(buildSettings).map(([name, value]) => {
    const variable = variableName(name);
    const text = environment[variable]?.trim();
    return [name, text === undefined ? value : convert(variable, text, value)];
  });
  const settings = Object.fromEntries(entries) as BuildSettings;
  // Whoever starts the program with credentials wants to sign in with them.
  const isAsked = ["apiId", "apiHash"].every((name) => environment[variableName(name)]?.trim());
  const isSaid = environment[variableName("allowBuiltInCredentials")] !== undefined;
  return isAsked && !isSaid ? { ...settings, allowBuiltInCredentials: true } : settings;
}

function convert(variable: string, text: string, like: unknown): string | number | boolean {
  if (typeof like === "string") return text;
  if (typeof like === "boolean") {
    if (["1", "true", "0", "false", ""].includes(text)) return text === "1" || text === "true";
    throw new PlainError(`${variable} must be "true" or "false".`);
  }
  if (!/^\d*$/.test(text)) throw new PlainError(`${variable} must be a number.`);
  return Number(text);
}

/** The secrets that this build has, by the service they are for. */
export function readBearers(environment: Environment): ReadonlyMap<BearerService, string> {
  const bearers = new Map<BearerService, string>();
  for (const service of Object.keys(bearerServices) as BearerService[]) {
    const token = environment[`${variableName(service)}_TOKEN`]?.trim();
    if (token) bearers.set(service, token);
  }
  return bearers;
}
