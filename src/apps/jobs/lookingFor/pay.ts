/** Digits, with optional commas or spaces between thousands. "52,5" is refused as ambiguous. */
const isPay = (text: string) => /^(\d*|\d{1,3}([,\s]\d{3})+)$/.test(text.trim());

export const payProblem = (text: string) =>
  isPay(text) ? undefined : 'Enter an amount such as 52,000.';

export const parsePay = (text: string): number | null =>
  text.trim() ? Number(text.replace(/\D/g, '')) : null;

export const currencyProblem = (text: string) =>
  /^([a-z]{3})?$/i.test(text.trim()) ? undefined : 'Enter three letters, such as EUR.';
