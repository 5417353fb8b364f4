/*
 * Renders a thing as a card inside a reply, reading it by id so that the card follows later
 * changes. The header links to the thing's page, and `Body` picks what goes below it: purchases,
 * the price of a product, or lines and options. The block says which thing to show and what to
 * stress, but the thing's own stage and kind also count in that choice.
 */
import { ArrowRight } from 'lucide-react';
import { Link } from 'react-router';
import { isHopeless } from '#/api/ApiError.ts';
import type { ShoppingThingBlockProps } from '#/ui/app/reply.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PurchaseRow } from '../buying/PurchaseRow.tsx';
import { useShoppingThing } from '../client.ts';
import look from '../look.module.css';
import { OptionList } from '../options/OptionList.tsx';
import { OptionPrice } from '../options/OptionPrice.tsx';
import { priceSourceLabel, thingSummaryLine } from '../prices.ts';
import { type ShoppingThing, shownOption, thingPath } from '../records.ts';
import { ThingPicture } from '../ThingPicture.tsx';
import { StageMark } from './StageMark.tsx';
import { ThingLines } from './ThingLines.tsx';

/** A thing below a reply. It shows the current state, not the one when the reply was written. */
export function ShoppingThingBlock({ block, disabled }: ShoppingThingBlockProps) {
  // The title stored in the block names the thing in the failure text, since the thing itself may
  // not have loaded.
  const read = useShoppingThing(block.thing_id);
  return (
    <Loaded
      read={read}
      loading="Loading Shopping…"
      failed={couldNotLoad(block.title, read)}
      canRetry={!isHopeless(read.error)}
    >
      {(thing) => {
        // Undefined for a need and for an item without a shown option. The photo and the shop are
        // then left out.
        const product = productOf(thing);
        return (
          // An article, not a landmark, since several replies may show the same thing.
          <article className={look.card} aria-label={thing.title}>
            {product?.photo_url && (
              <ThingPicture
                size="wide"
                src={product.photo_url}
                name={product.name}
                icon={thing.icon}
              />
            )}
            <Link to={thingPath(thing.uuid)} className={look.row}>
              <span className={look.texts}>
                <strong>{thing.title}</strong>
                <span className={look.muted}>{dotted(thingSummaryLine(thing), product?.shop)}</span>
              </span>
              {thing.stage === 'bought' && <StageMark stage="bought" />}
              <ArrowRight size={16} aria-hidden="true" />
            </Link>
            <Body thing={thing} block={block} disabled={disabled} />
          </article>
        );
      }}
    </Loaded>
  );
}

const productOf = (thing: ShoppingThing) =>
  thing.kind === 'item' ? shownOption(thing) : undefined;

/**
 * The first case that fits wins. Purchases come first, if there are any and the block asks for
 * them or the thing is bought. Next comes the price of the shown product. Needs, and items without
 * a shown option, end at the lines and options. A bought thing without purchases also falls
 * through to the later cases, so its card isn't left empty.
 */
function Body({ thing, block, disabled }: ShoppingThingBlockProps & { thing: ShoppingThing }) {
  const product = productOf(thing);
  if (thing.purchases.length > 0 && (block.show === 'purchase' || thing.stage === 'bought')) {
    return thing.purchases.map((purchase) => (
      <PurchaseRow key={purchase.uuid} thing={thing} purchase={purchase} disabled={disabled} />
    ));
  }
  if (product) {
    return (
      <div className={look.spread}>
        <span className={look.end}>
          <OptionPrice option={product} />
        </span>
        <span className={look.muted}>{priceSourceLabel(product)}</span>
      </div>
    );
  }
  // The requirements appear when the block asks for lines, and also when there are no options to
  // show. With options and no such request, `OptionList` stands alone, limited by the ids of the
  // block.
  const linesOnly = block.show === 'lines';
  return (
    <>
      {(linesOnly || thing.options.length === 0) && <ThingLines thing={thing} />}
      <OptionList
        thing={thing}
        optionIds={block.option_ids}
        linesOnly={linesOnly}
        disabled={disabled}
      />
    </>
  );
}
