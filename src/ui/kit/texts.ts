/** The parts that are present, in one line: "Film · 2021". */
export const dotted = (...parts: (string | number | false | null | undefined)[]): string =>
  parts.filter(Boolean).join(' · ');

export const capitalised = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
