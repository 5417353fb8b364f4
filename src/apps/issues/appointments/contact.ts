/**
 * Splits labelled lines off a free-text description and turns a phone number into a `tel:` link.
 */
const words = ['place', 'phone', 'call hours'];

/** Extracts the contact lines from an appointment's description; `rest` is the remaining text. */
export function contactIn(description: string) {
  const lines = description.split('\n');
  const begins = (line: string, word: string) => line.toLowerCase().startsWith(`${word}:`);
  const [place, phone, callHours] = words.map((word) =>
    lines
      .find((line) => begins(line, word))
      ?.slice(word.length + 1)
      .trim(),
  );
  const rest = lines.filter((line) => !words.some((word) => begins(line, word)));
  return { place, phone, callHours, rest: rest.join('\n').trim() };
}

/**
 * Keeps only digits and plus signs: `+1 (555) 01-23` becomes `tel:+15550123`.
 */
export const phoneLink = (phone: string) => `tel:${phone.replace(/[^+\d]/g, '')}`;
