/** "1,234.5": grouped, with at most three decimals. */
export const formatNumber = (value: number) => grouped.format(value);

const grouped = new Intl.NumberFormat('en-US', { signDisplay: 'negative' });
