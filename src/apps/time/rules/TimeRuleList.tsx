/*
 * Lists the rules in the order they apply, with buttons to move, edit and delete them. Saved rules
 * come first, sorted by position; rules still being saved follow at the end and are inert. The
 * saved order is read from `useRuleOrder`, and a move hands it the full list of ids before and
 * after. `useGrowingList` sets how many rows are rendered, and the callbacks leave editing and
 * deleting to the parent.
 */
import { ArrowDown, ArrowUp, Pencil, Trash2 } from 'lucide-react';
import { isUnsaved } from '#/platform/randomId.ts';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import type { TimeCategoryIndex } from '../categories.ts';
import { useRuleOrder } from '../client.ts';
import type { TimeRule } from '../records.ts';
import { TimeCategoryLabel } from '../TimeCategoryLabel.tsx';
import styles from '../time.module.css';
import { moveRuleId, ruleDescription } from './rules.ts';

interface TimeRuleListProps {
  rules: TimeRule[];
  index: TimeCategoryIndex;
  onEdit: (rule: TimeRule) => void;
  onDelete: (rule: TimeRule) => void;
}

// Created only once: moving a rule re-renders all rows, but React can then skip their icons.
const icons = {
  up: <ArrowUp size={16} />,
  down: <ArrowDown size={16} />,
  edit: <Pencil size={16} />,
  remove: <Trash2 size={16} />,
};

export function TimeRuleList({ rules: read, index, onEdit, onDelete }: TimeRuleListProps) {
  // Unsaved rules are left out, so the ids sent for a new order belong to saved rules.
  const order = useRuleOrder(read.filter((rule) => !isUnsaved(rule.id)));
  // `toSorted` returns a new array and leaves the one from the hook untouched.
  const saved = order.shown.toSorted((a, b) => a.position - b.position);
  // Unsaved rules must stay behind the saved ones: a row's place in `rules` is then also its place
  // in `saved`, which `move` relies on.
  const rules = [...saved, ...read.filter(({ id }) => isUnsaved(id))];
  // Called before the early return for an empty list, as hooks must run on each render.
  const { shown, part, end } = useGrowingList(rules.length, { step: 12 });
  if (!rules.length)
    return (
      <p className={styles.muted}>No rules yet. File an app from the unsorted list to add one.</p>
    );
  // Builds the props of one move button. With three saved rules, “up” on the first row gives `to`
  // -1 and “down” on the last gives 3, and both mark the button as disabled.
  const move = (from: number, to: number) => ({
    // Not `disabled`: at the end of the list, the focus would jump to the button for the opposite direction.
    'aria-disabled': to < 0 || to === saved.length,
    // Sends whole lists of ids, so the starting order travels along with the new one.
    onClick: () =>
      order.mutate({
        from: { ids: saved.map(({ id }) => id) },
        to: { ids: moveRuleId(saved, from, to) },
      }),
  });
  return (
    <>
      <SaveFailure saving={order}>Could not change the order.</SaveFailure>
      <ol className={classes(styles.list, styles.ruled)} aria-label="Rules">
        {rules.slice(0, shown).map((rule, place) => {
          // Repeated in the button labels, so that a screen reader can tell the buttons of
          // different rows apart.
          const description = ruleDescription(rule);
          return (
            <li
              key={rule.id}
              className={classes(styles.row, styles.wraps, part)}
              inert={isUnsaved(rule.id)}
            >
              <span className={styles.text}>
                {place + 1}. {description}
                <span className={styles.small}>
                  {rule.action === 'ignore' ? (
                    'Ignore'
                  ) : (
                    <TimeCategoryLabel index={index} id={rule.category_id} />
                  )}
                </span>
              </span>
              <span className={styles.buttons}>
                <IconButton label={`Move up: ${description}`} {...move(place, place - 1)}>
                  {icons.up}
                </IconButton>
                <IconButton label={`Move down: ${description}`} {...move(place, place + 1)}>
                  {icons.down}
                </IconButton>
                <IconButton label={`Edit: ${description}`} onClick={() => onEdit(rule)}>
                  {icons.edit}
                </IconButton>
                <IconButton label={`Delete: ${description}`} onClick={() => onDelete(rule)}>
                  {icons.remove}
                </IconButton>
              </span>
            </li>
          );
        })}
      </ol>
      {end}
    </>
  );
}
