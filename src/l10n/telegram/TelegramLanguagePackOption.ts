import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

/** A language pack that the user can choose. */
export class TelegramLanguagePackOption {
  readonly id: string;
  /** The pack whose texts fill the gaps of this one; empty when there is none. */
  readonly baseLanguagePackId: string;
  readonly name: string;
  readonly nativeName: string;
  readonly pluralCode: string;
  readonly isOfficial: boolean;
  readonly isBeta: boolean;

  constructor(fields: Omit<TelegramLanguagePackOption, "displayName">) {
    this.id = fields.id;
    this.baseLanguagePackId = fields.baseLanguagePackId;
    this.name = fields.name;
    this.nativeName = fields.nativeName;
    this.pluralCode = fields.pluralCode;
    this.isOfficial = fields.isOfficial;
    this.isBeta = fields.isBeta;
  }

  static fromJson(info: TdObject): TelegramLanguagePackOption {
    return new TelegramLanguagePackOption({
      id: text(info.id),
      baseLanguagePackId: text(info.base_language_pack_id),
      name: text(info.name),
      nativeName: text(info.native_name),
      pluralCode: text(info.plural_code),
      isOfficial: TdJson.boolean(info, "is_official") ?? false,
      isBeta: TdJson.boolean(info, "is_beta") ?? false,
    });
  }

  get displayName(): string {
    return this.nativeName.trim() || this.name.trim() || this.id;
  }
}

function text(value: unknown): string {
  return typeof value === "string" ? value : "";
}
