import { capitalised } from '#/ui/kit/texts.ts';

/** "Backlog" for "/issues/backlog?project=2". */
export function backLabel(returnPath: string): string {
  const place = returnPath.split('?')[0]?.split('/').findLast(Boolean) ?? 'issues';
  return place === 'issues' ? 'Board' : capitalised(place);
}

export const firstLineOf = (description: string): string | undefined =>
  description.split('\n').find((line) => line.trim() !== '' && !line.startsWith('#'));

/** Puts the quote above what was typed. It replaces an earlier quote only if that is unchanged. */
export function withQuote(typed: string, body: string, earlierQuote = '') {
  const quote = `${body.replace(/^/gm, '> ')}\n\n`;
  const own = typed.startsWith(earlierQuote) ? typed.slice(earlierQuote.length) : typed;
  return { quote, text: quote + own };
}
