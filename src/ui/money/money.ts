/** An amount formatted for the device's language; an unknown currency is shown as its code. */
export function formatMoney(amount: number | string, currency: string): string {
  return currencyFormat(currency)?.format(Number(amount)) ?? `${amount} ${currency}`;
}

const formats = new Map<string, Intl.NumberFormat | null>();

/** Creating a formatter takes longer than rendering the row that needs it. Null for an unknown currency. */
export function currencyFormat(currency: string, locale?: string, decimals?: number) {
  const key = `${currency} ${locale} ${decimals}`;
  let format = formats.get(key);
  if (format === undefined) {
    const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
    try {
      format = new Intl.NumberFormat(locale, { style: 'currency', currency, ...digits });
    } catch {
      format = null;
    }
    formats.set(key, format);
  }
  return format;
}
