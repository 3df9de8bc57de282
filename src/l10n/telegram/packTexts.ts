import { ValueNotifier } from "../../base/ValueNotifier.ts";
import type { AnyKey } from "../AppLocalizations.ts";
import { AppStrings } from "../AppStrings.ts";
import type { StringParams } from "../fillIn.ts";
import { glossaries } from "./glossaryPacks.ts";
import { bracketedLike, fillPackText } from "./packText.ts";
import { telegramKeys } from "./telegramKeys.ts";

/** The texts that a language pack brings. */
interface PackTexts {
  /** Null until a pack was loaded. */
  readonly packId: string | null;
  /** By Telegram's keys. */
  readonly strings: ReadonlyMap<string, string>;
}

/** Those that are shown now; another object whenever one of them changed. `TelegramLanguageController` sets it. */
export const packTexts = new ValueNotifier<PackTexts>({ packId: null, strings: new Map() });

/** The pack's text when it has one that can be filled, else the program's own. */
export function textOfPack(texts: PackTexts, key: AnyKey, params: StringParams = {}): string {
  const builtIn = AppStrings.t(key, params);
  const packText = find(texts, key);
  if (!packText?.trim()) return builtIn;
  const filled = fillPackText(packText, params);
  // Some pack texts have no room for a name that ours says: "Forwarded from".
  const dropsValues = filled === packText && builtIn !== AppStrings.t(key);
  return filled === null || dropsValues ? builtIn : bracketedLike(builtIn, filled);
}

function find({ packId, strings }: PackTexts, key: string): string | undefined {
  const glossary = packId === null ? undefined : glossaries.get(packId);
  if (glossary && Object.hasOwn(glossary, key)) return glossary[key];
  const telegramKey = telegramKeys.get(key);
  return telegramKey && strings.get(telegramKey);
}
