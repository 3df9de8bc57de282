import { formatNumber } from "../../../l10n/formats.ts";

/** Telegram's name for its Stars. */
const stars = "XTR";

/** What something costs, if there is such a currency. The amount is in its smallest units, such as cents. */
export function priceText(amount: number, currency = stars): string {
  if (!/^[A-Z]{3}$/.test(currency)) return "";
  if (currency === stars) return `⭐ ${formatNumber(amount)}`;
  const style = { style: "currency", currency } as const;
  const { maximumFractionDigits = 0 } = new Intl.NumberFormat("en", style).resolvedOptions();
  return formatNumber(amount / 10 ** maximumFractionDigits, style);
}
