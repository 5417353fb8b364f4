/*
 * Edits the list of times at which a medicine is taken, each with an amount, an optional end of
 * its window and an optional critical call. The list belongs to the parent: every edit, addition
 * or removal sends a whole new list through `onChange`. Checks on what was typed are made in
 * `draft.ts`, so a half-filled row is passed on like any other.
 */
import { Plus, X } from 'lucide-react';
import { TimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useKeyedRows } from '#/ui/page/keyedRows.ts';
import rows from '../rows.module.css';
import { type DoseTimeDraft, mostTimes, newDoseTimeDraft } from './draft.ts';
import styles from './editor.module.css';
import { FoldOutSection } from './formPieces.tsx';

export interface DoseTimesEditorProps {
  times: DoseTimeDraft[];
  onChange: (times: DoseTimeDraft[]) => void;
}

export function DoseTimesEditor({ times, onChange }: DoseTimesEditorProps) {
  // Passing undefined gives the first row the default of 08:00. Further rows start blank, since
  // another 08:00 would be a duplicate, and the blank time is also what makes the new row's field
  // take the focus.
  const add = () => onChange([...times, newDoseTimeDraft(times.length > 0 ? '' : undefined)]);
  return (
    <>
      {useKeyedRows(times).map(({ row, key }, index) => {
        // Builds on the `times` of this render, and `with` returns a copy. Two calls from the same
        // render would each start from the old list and the second would undo the first, so fields
        // that change together belong in one `part`.
        const change = (part: Partial<DoseTimeDraft>) =>
          onChange(times.with(index, { ...row, ...part }));
        // The key comes from `useKeyedRows` and not from the index, because a row can be removed
        // from the middle. With index keys, whatever React holds for the removed row would pass to
        // the one below it. The labels do count by index, so they close up after a removal. The
        // last remaining row can't be removed, as a scheduled medicine needs at least one time.
        return (
          <fieldset key={key} className={styles.time} aria-label={`Time ${index + 1}`}>
            <div className={styles.timeFields}>
              <FormField label="Time">
                <TimeInput
                  autoFocus={row.time === ''}
                  value={row.time}
                  onChange={(time) => change({ time })}
                />
              </FormField>
              <FormField label="Amount">
                <NumberInput value={row.amount} onChange={(amount) => change({ amount })} />
              </FormField>
              <IconButton
                label={`Remove time ${index + 1}`}
                disabled={times.length === 1}
                onClick={() => onChange(times.toSpliced(index, 1))}
              >
                <X size={16} aria-hidden="true" />
              </IconButton>
            </div>
            <FoldOutSection label="Dose window and alarm">
              <div className={styles.pair}>
                <FormField label="Take by">
                  <TimeInput value={row.until} onChange={(until) => change({ until })} />
                </FormField>
                <FormField label="Critical call at">
                  <TimeInput
                    value={row.criticalAt}
                    onChange={(criticalAt) => change({ criticalAt })}
                  />
                </FormField>
              </div>
              <p className={rows.note}>
                “Take by” ends the window a dose can be taken in. “Critical call at” rings as an
                alarm at that time. Both are optional.
              </p>
            </FoldOutSection>
          </fieldset>
        );
      })}
      {times.length < mostTimes && (
        <Button variant="ghost" size="sm" className={styles.add} onClick={add}>
          <Plus size={14} aria-hidden="true" /> Add a time
        </Button>
      )}
    </>
  );
}
