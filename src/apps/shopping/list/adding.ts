import { parseHttpUrl } from '#/platform/addresses.ts';
import { type NewThing, optionOfLink, type ThingKind } from '../records.ts';

const sizes = /(?:size\s*|\b)\d+\s*(?:xl|cm|mm|metres?|pairs?)\b|\bsize\s*\d+/gi;
const modelNumber = /\b[a-z]+\d+[a-z0-9]*\b|\b[a-z]+\s+\d{1,4}$/i;
const brandSpelling = /\b[a-z]+[A-Z]\w*\b/;

/** A link, a model number or a brand's unusual spelling indicates an exact product. A size doesn't. */
export function guessThingKind(text: string): ThingKind {
  const isExact =
    parseHttpUrl(text) || modelNumber.test(text.replace(sizes, '')) || brandSpelling.test(text);
  return isExact ? 'item' : 'need';
}

/** Undefined if the text can't be a title. */
export function newThing(text: string, kind: ThingKind): NewThing | undefined {
  const link = parseHttpUrl(text);
  if (!link && (text === '' || text.length > 255)) return undefined;
  const option = link ? optionOfLink(link) : { name: text };
  return { title: option.name, kind, initial_option: kind === 'item' ? option : null };
}
