import { isRuledOut, type ShoppingOption, type ShoppingThing } from '../records.ts';

/** If `asked` has ids, only those options are active. The one with the id `first` comes first. */
export function sortOptions({ options }: ShoppingThing, asked: readonly string[], first?: string) {
  const isAsked = ({ uuid }: ShoppingOption) => asked.includes(uuid);
  const ruledOut = options.filter(isRuledOut);
  return {
    active: options
      .filter((option) => !isRuledOut(option) && (asked.length === 0 || isAsked(option)))
      .sort((one, other) => Number(other.uuid === first) - Number(one.uuid === first)),
    askedRuledOut: ruledOut.filter(isAsked),
    folded: ruledOut.filter((option) => !isAsked(option)),
  };
}

/** One row per label, except where all options just match what was asked for. */
export function compareRows(thing: ShoppingThing, options: ShoppingOption[]) {
  const labels = new Set(options.flatMap(({ lines }) => lines.map(({ label }) => label)));
  return [...labels].flatMap((label) => {
    const wanted = thing.lines.find((line) => line.label === label);
    const words = options.map(({ lines }) => lines.find((line) => line.label === label)?.words);
    if (wanted && words.every((text) => text === wanted.value)) return [];
    const texts = words.map((text) => text || 'Not known');
    const cells = texts.map((text) => ({
      text,
      isShared: texts.indexOf(text) !== texts.lastIndexOf(text),
    }));
    return [{ label, cells }];
  });
}

/** The table has a separate row for the length. */
export const withoutLength = (name: string) => name.replace(/, \d+(?:\.\d+)? m$/, '');
