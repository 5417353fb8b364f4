/** "½", "1½", "0.25", "3" */
export function amountText(amount: number): string {
  if (amount % 1 === 0.5) return `${Math.floor(amount) || ''}½`;
  return String(Number(amount.toFixed(2)));
}
