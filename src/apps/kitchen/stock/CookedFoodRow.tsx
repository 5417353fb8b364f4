/*
 * Draws one cooked dish as a list row with its portions, place, expiry badge and actions. The row
 * keeps no state and renders no dialog: eating and throwing away hand the dish to the `dialogs`
 * object from the parent. Details and history are reached through links instead.
 */
import { History, Trash2 } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { MenuItem, MenuLink } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { ExpiryBadge } from '../ExpiryBadge.tsx';
import { IngredientIcon } from '../ingredientIcons/IngredientIcon.tsx';
import { placeLabel } from '../records.ts';
import { type PreparedFood, preparedFoodPage } from './records.ts';
import styles from './stock.module.css';
import type { StockDialogs } from './useStockDialogs.tsx';

export interface CookedFoodRowProps {
  food: PreparedFood;
  /**
   * Takes part in the memo comparison, so the owner should pass the same object from render to
   * render. A fresh one would redraw every row of the list.
   */
  dialogs: StockDialogs;
}

/**
 * memo compares `food` and `dialogs` by identity, so a parent that renders again with the same two
 * objects, for instance after a keystroke in a search box, doesn't redraw the row. While
 * `isUnsaved` holds for the id, the whole item is inert: it is visible, but its link, button and
 * menu take neither clicks nor focus.
 */
export const CookedFoodRow = memo(function CookedFoodRow({ food, dialogs }: CookedFoodRowProps) {
  // Shared by the title and the menu entry, so that both lead to the same page.
  const page = preparedFoodPage(food.id);
  return (
    <li className={rows.sectionRow} inert={isUnsaved(food.id)}>
      <IngredientIcon name={food.name} />
      <div className={rows.sectionRowMain}>
        <Link to={page} className={classes(rows.sectionRowTitle, rows.sectionRowLink)}>
          {food.name}
        </Link>
        <span className={rows.sectionRowMeta}>
          <span>
            {food.remaining_portions} of {food.total_portions} portions
          </span>
          <span>{placeLabel(food.location)}</span>
          <Badge size="sm">Cooked</Badge>
        </span>
      </div>
      <div className={classes(rows.sectionRowEnd, styles.dishActions)}>
        <ExpiryBadge date={food.expires_at} />
        <Button
          variant="ghost"
          size="sm"
          aria-label={`Eat ${food.name}`}
          disabled={food.remaining_portions === 0}
          onClick={() => dialogs.openCooked('eat', food)}
        >
          Eat
        </Button>
        <MoreMenu label={`More actions for ${food.name}`}>
          <MenuLink icon={<History size={16} />} to={page}>
            Details and history
          </MenuLink>
          <MenuItem
            danger
            icon={<Trash2 size={16} />}
            onSelect={() => dialogs.openCooked('discard', food)}
          >
            Throw away the rest
          </MenuItem>
        </MoreMenu>
      </div>
    </li>
  );
});
