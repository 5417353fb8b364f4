/*
 * Renders one thing as a link with picture, title, subtitle and price. Callers may replace the
 * subtitle and the price; otherwise both are derived from the thing, the subtitle mostly from its
 * shown option.
 */
import { memo } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import look from './look.module.css';
import { thingPriceToShow } from './prices.ts';
import { lineValues, type ShoppingThing, shownOption, thingPath } from './records.ts';
import { ThingPicture } from './ThingPicture.tsx';

interface ThingRowProps {
  thing: ShoppingThing;
  subtitle?: string | undefined;
  /** Shown instead of the thing's own price. */
  paid?: string | undefined;
}

export const ThingRow = memo(function ThingRow({ thing, subtitle, paid }: ThingRowProps) {
  // Only undefined falls back to the thing's own price, which may be missing and then leaves the
  // end of the row out.
  const price = paid === undefined ? thingPriceToShow(thing) : { value: paid, note: undefined };
  return (
    <Link to={thingPath(thing.uuid)} className={look.row} inert={isUnsaved(thing.uuid)}>
      <ThingPicture src={shownOption(thing)?.photo_url} name={thing.title} icon={thing.icon} />
      <span className={look.texts}>
        <strong className={look.oneLine}>{thing.title}</strong>
        <span className={classes(look.muted, look.oneLine)}>{subtitle ?? subtitleOf(thing)}</span>
      </span>
      {price && (
        <span className={look.end}>
          {price.value} {price.note && <small>{price.note}</small>}
        </span>
      )}
    </Link>
  );
});

function subtitleOf(thing: ShoppingThing): string {
  const option = shownOption(thing);
  // Without an option, up to three line values have to do. An option named like the thing would
  // only repeat the title, so the line values take the place of its name; the shop follows either
  // way.
  if (!option) return lineValues(thing, 3);
  return dotted(option.name === thing.title ? lineValues(thing) : option.name, option.shop);
}
