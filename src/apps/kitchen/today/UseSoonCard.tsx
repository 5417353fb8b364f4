/*
 * Lists the food that needs using within a week, both stock batches and cooked food, with an
 * expiry badge on each row. One read feeds the header link and the list: `Loaded` deals with its
 * loading and failed states, while the count comes straight from the data. `detailsOf` turns
 * either kind of item into two texts. The row keys join kind and id, so a batch and a cooked food
 * with equal ids don't clash.
 */
import { CalendarCheck } from 'lucide-react';
import { Link } from 'react-router';
import { plural } from '#/ui/kit/plural.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { amountOrNotSet } from '../amounts.ts';
import { ExpiryBadge } from '../ExpiryBadge.tsx';
import { placeLabel } from '../records.ts';
import { useUseSoonItems } from '../stock/client.ts';
import type { UseSoonItem } from '../stock/records.ts';
import styles from './today.module.css';

/**
 * The header link follows this cap too: with 6 items it reads "Open in Stock", with 9 it reads
 * "All 9", since three of them aren't listed.
 */
const mostItems = 6;

export function UseSoonCard() {
  const read = useUseSoonItems(7);
  // Without data the count is 0, so there is no header link while loading.
  const count = read.data?.length ?? 0;
  return (
    <SectionCard
      title="Use soon"
      label="Use soon"
      action={
        count > 0 && (
          <Link to="/grocery/inventory?view=soon" className={rows.sectionAction}>
            {count > mostItems ? `All ${count}` : 'Open in Stock'}
          </Link>
        )
      }
    >
      <Loaded
        read={read}
        loading="Checking dates…"
        failed="Could not load food that needs using. Reload to try again."
      >
        {(items) =>
          items.length ? (
            <ul className={styles.list}>
              {items.slice(0, mostItems).map((item) => (
                <li key={`${item.kind} ${item.id}`}>
                  <div className={rows.sectionRowMain}>
                    <span className={rows.sectionRowTitle}>{item.name}</span>
                    <PartsLine parts={detailsOf(item)} />
                  </div>
                  <ExpiryBadge date={item.expiresAt} />
                </li>
              ))}
            </ul>
          ) : (
            <EmptyState icon={CalendarCheck} title="Nothing needs using this week">
              Food with a date in the next 7 days shows up here.
            </EmptyState>
          )
        }
      </Loaded>
    </SectionCard>
  );
}

/**
 * `kind` tells which record the item carries. Everything but a batch is read as cooked food, so a
 * third kind would need a branch of its own.
 */
const detailsOf = (item: UseSoonItem): string[] =>
  item.kind === 'batch'
    ? [amountOrNotSet(item.batch.remaining_quantity), placeLabel(item.batch.location)]
    : [`${plural(item.food.remaining_portions, 'portion')} cooked`, placeLabel(item.food.location)];
