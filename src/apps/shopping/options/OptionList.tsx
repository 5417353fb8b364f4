/*
 * Lays out the options of a thing as a comparison table, as cards or inside a fold. sortOptions
 * first divides them into active ones, ruled-out ones that were asked for, and the other ruled-out
 * ones, which go into a fold of their own. Screen width and the number of active options then
 * decide between table and cards.
 */
import { classes } from '#/ui/kit/classes.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import { Fold } from '../Fold.tsx';
import look from '../look.module.css';
import { hasFullPrice } from '../prices.ts';
import type { ShoppingOption, ShoppingThing } from '../records.ts';
import { sortOptions } from './comparing.ts';
import { OptionCard } from './OptionCard.tsx';
import { OptionCompareTable } from './OptionCompareTable.tsx';
import styles from './OptionList.module.css';

interface OptionListProps {
  thing: ShoppingThing;
  /** The options that a reply was about. If empty, all options. */
  optionIds?: readonly string[];
  disabled?: boolean;
  /** Collapses the options, when the thing's requirements are what matters. */
  linesOnly?: boolean;
  /** Shows ruled-out options only on a phone, since the wide page lists them separately. */
  ruledOnPhone?: boolean;
}

export function OptionList({
  thing,
  optionIds = [],
  disabled = false,
  linesOnly = false,
  ruledOnPhone = false,
}: OptionListProps) {
  const isWide = useWideScreen();
  // The leading card is decided by the id that useAtRest returns, and not directly by the picked
  // option.
  const { atRest: first, area } = useAtRest(thing.options.find(({ picked }) => picked)?.uuid);
  // If a reply was about a and c, and c and d are ruled out, then a is active, c is shown after it
  // and d is folded. An option b that is neither asked for nor ruled out isn't shown at all.
  // Without ids, a and b are active, and c and d are folded.
  const { active, askedRuledOut, folded } = sortOptions(thing, optionIds, first);
  // One option has nothing to be compared with, and five or more are shown as cards. Ruled-out
  // options don't count.
  const compares = isWide && active.length >= 2 && active.length <= 4;
  const cards = (options: ShoppingOption[]) =>
    options.map((option) => (
      <OptionCard key={option.uuid} thing={thing} option={option} disabled={disabled} />
    ));
  return (
    <div ref={area} className={look.stack}>
      {linesOnly ? (
        active.length > 0 && (
          <Fold label="Options" count={active.length}>
            {cards(active)}
          </Fold>
        )
      ) : (
        <>
          {compares ? (
            <OptionCompareTable thing={thing} options={active} disabled={disabled} />
          ) : (
            cards(active)
          )}
          {cards(askedRuledOut)}
        </>
      )}
      {folded.length > 0 && !(ruledOnPhone && isWide) && (
        <Fold label="Ruled out" count={folded.length}>
          {cards(folded)}
        </Fold>
      )}
      {!thing.options.some(hasFullPrice) && <NoPrices thing={thing} />}
    </div>
  );
}

/**
 * Shown if none of the thing's options has a full price, including those that are ruled out or not
 * on screen. The search link needs both an address and a shop name.
 */
function NoPrices({ thing }: { thing: ShoppingThing }) {
  const { no_prices_reason, search_url, search_shop } = thing;
  return (
    <div className={classes(look.texts, styles.noPrices)}>
      <strong>No prices yet</strong>
      {no_prices_reason && <span className={look.muted}>{no_prices_reason}</span>}
      {search_url && search_shop && (
        <OutsideLink href={search_url} className={look.link}>
          Search {search_shop}
        </OutsideLink>
      )}
    </div>
  );
}
