/*
 * Draws one stock batch as a list row with its amount, dates, notes and actions. Each action goes
 * through one small helper, which hands the batch and the name of the action to the `dialogs`
 * object from the parent. The row itself keeps no state and renders no dialog.
 */
import { memo } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { amountOrNotSet } from '../amounts.ts';
import { formatShortDay } from '../days.ts';
import { ExpiryBadge } from '../ExpiryBadge.tsx';
import { IngredientIcon } from '../ingredientIcons/IngredientIcon.tsx';
import { placeLabel, shownNotes } from '../records.ts';
import { batchUseBy, type StockBatch } from './records.ts';
import styles from './stock.module.css';
import { stockEventIcons as icons } from './stockEventIcons.ts';
import type { StockDialogs } from './useStockDialogs.tsx';

export interface StockBatchRowProps {
  batch: StockBatch;
  dialogs: StockDialogs;
  /**
   * Set in lists that mix places. Lists with a heading for each place leave it out, as the heading
   * already tells where the food is.
   */
  showPlace?: boolean;
}

/**
 * The memo compares props by identity, so it helps only as long as the parent passes the same
 * `batch` and `dialogs` objects again. An equal copy of a batch still redraws its row.
 */
export const StockBatchRow = memo(function StockBatchRow({
  batch,
  dialogs,
  showPlace,
}: StockBatchRowProps) {
  // `hasDate` is the stored date itself, used only for being present or not. The badge takes its
  // date from `batchUseBy` instead, so a batch without a stored date can show an estimate next to
  // a button that says "Add date".
  const { ingredient_name: name, expires_at: hasDate } = batch;
  const notes = shownNotes(batch.notes);
  const dateLabel = hasDate ? 'Edit date' : 'Add date';
  // Returns a handler instead of opening at once, so `open('use')` can be written straight into
  // the markup without running during the render. The handler drops the click event and passes
  // only the action and the batch. Taking the action type from `openBatch` makes a misspelt action
  // fail to compile.
  const open = (action: Parameters<StockDialogs['openBatch']>[0]) => () =>
    dialogs.openBatch(action, batch);

  return (
    <li className={classes(rows.sectionRow, styles.batch)} inert={isUnsaved(batch.id)}>
      <IngredientIcon name={name} />
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{name}</span>
        <span className={rows.sectionRowMeta}>
          <span>{amountOrNotSet(batch.remaining_quantity)}</span>
          {showPlace && <span>{placeLabel(batch.location)}</span>}
          <span className={styles.added}>Added {formatShortDay(batch.acquired_at)}</span>
          <ExpiryBadge date={batchUseBy(batch)} />
          {notes && <span className={styles.notes}>{notes}</span>}
        </span>
      </div>
      <div className={styles.batchActions}>
        <Button
          variant="ghost"
          size="sm"
          aria-label={`${dateLabel} for ${name}`}
          title={hasDate ? 'Change the use-by date' : 'Estimated from shelf life. Set a date'}
          onClick={open('date')}
        >
          {dateLabel}
        </Button>
        <Button
          variant="ghost"
          size="sm"
          className={styles.use}
          aria-label={`Use ${name}`}
          onClick={open('use')}
        >
          Use
        </Button>
        <Menu
          trigger={
            <Button variant="ghost" size="sm" aria-label={`More actions for ${name}`}>
              More
            </Button>
          }
        >
          <MenuItem icon={<icons.adjusted size={16} />} onSelect={open('adjust')}>
            Correct amount
          </MenuItem>
          <MenuItem icon={<icons.moved size={16} />} onSelect={open('move')}>
            Move
          </MenuItem>
          <MenuItem danger icon={<icons.discarded size={16} />} onSelect={open('discard')}>
            Throw away
          </MenuItem>
        </Menu>
      </div>
    </li>
  );
});
