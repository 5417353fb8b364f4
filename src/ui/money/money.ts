/** An amount formatted for the device's language; an unknown currency is shown as its code. */
export function formatMoney(amount: number | string, currency: string): string {
  return currencyFormat(currency)?.format(Number(amount)) ?? `${amount} ${currency}`;
}

const formats = new Map<string, Intl.NumberFormat | null>();

/** Creating a formatter takes longer than rendering the row that needs it. */
function currencyFormat(currency: string): Intl.NumberFormat | null {
  let format = formats.get(currency);
  if (format === undefined) {
    try {
      format = new Intl.NumberFormat(undefined, { style: 'currency', currency });
    } catch {
      format = null;
    }
    formats.set(currency, format);
  }
  return format;
}
