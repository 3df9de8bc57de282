import type { languagePackInfo } from "../../../protocol/generated/td.ts";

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

  static fromTd(info: languagePackInfo): TelegramLanguagePackOption {
    return new TelegramLanguagePackOption({
      id: info.id,
      baseLanguagePackId: info.base_language_pack_id,
      name: info.name,
      nativeName: info.native_name,
      pluralCode: info.plural_code,
      isOfficial: info.is_official,
      isBeta: info.is_beta,
    });
  }

  get displayName(): string {
    return this.nativeName.trim() || this.name.trim() || this.id;
  }
}
