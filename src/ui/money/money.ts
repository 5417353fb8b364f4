/** An amount as the device's language writes it; a currency that nobody knows stands as its code. */
export function formatMoney(amount: number | string, currency: string): string {
  return currencyFormat(currency)?.format(Number(amount)) ?? `${amount} ${currency}`;
}

const formats = new Map<string, Intl.NumberFormat | null>();

/** Making a formatter takes longer than drawing the row that needs it. */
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
