/*
 * Edits one flag in place and saves each change as it is made. The texts go through autosaving
 * fields that share one record, the icon and colour through a mutation built from that same
 * record, and the position through the order passed in by the list. Both ways of saving have their
 * own failure line, with the same words.
 */
import { useState } from 'react';
import { editTo } from '#/api/merging.ts';
import { ColorPicker } from '#/ui/iconPicker/ColorPicker.tsx';
import { IconPickerPopover } from '#/ui/iconPicker/IconPickerPopover.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { AutosaveField } from '../AutosaveField.tsx';
import { storedEntry, useJobsSave, useRemoveEntry } from '../client.ts';
import { RecordFailureLine, SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobFlag } from '../records.ts';
import styles from './LookingFor.module.css';
import { directions } from './order.ts';
import type { Order } from './useOrder.ts';

const failed = 'Could not change this flag. Try again.';

interface FlagEditorProps {
  flag: JobFlag;
  /**
   * Belongs to the list, which gives the same object to its entries, so the move buttons here and
   * the list work on one order. `canStep` decides which of the two buttons can be pressed.
   */
  order: Order;
  onClose: () => void;
}

/**
 * A built-in flag can be renamed, restyled and moved, but its kind and what it looks for are
 * fixed, and it has no remove button.
 */
export function FlagEditor({ flag, order, onClose }: FlagEditorProps) {
  const { uuid, name, icon, colour } = flag;
  // The fields below share this record, so a single `RecordFailureLine` can report for them all.
  const record = storedEntry('flags', flag);
  const { callOf, scope } = record;
  // Uses the call and scope of the record, so a new icon or colour is saved to the same entry as
  // the texts.
  const changing = useJobsSave(callOf, { scope, ifFailed: `Could not change “${name}”.` });
  // The type admits only the icon and the colour, and a caller passes just the one that changed.
  // `editTo` gets the whole flag as well, as the state the edit starts from.
  const changeLook = (to: Partial<Pick<JobFlag, 'icon' | 'colour'>>) =>
    changing.mutate(editTo(flag, to));
  const remove = useRemoveEntry('flags');
  // The popover is controlled from here, so it closes after a choice only because `onSelect` sets
  // this to false.
  const [picking, setPicking] = useState(false);
  return (
    <div ref={takeFreeFocus} className={styles.editor}>
      <AutosaveField label="Name" record={record} field="name" />
      {flag.builtin ? (
        <p className={look.subtle}>Built-in issue · {flag.looks_for}</p>
      ) : (
        <>
          <AutosaveField label="What Ostrel looks for" record={record} field="looks_for" />
          <AutosaveField
            label="Kind"
            options={{ good: 'Good sign', issue: 'Issue' }}
            record={record}
            field="kind"
          />
        </>
      )}
      <div className={look.row}>
        <IconPickerPopover
          open={picking}
          onOpenChange={setPicking}
          trigger={
            <IconButton label={`Icon for ${name}`}>
              <AppIcon icon={icon} color={colour} variant="tile" size="md" />
            </IconButton>
          }
          icon={icon}
          color={colour}
          showColor={false}
          onSelect={(chosen) => {
            // An empty choice saves nothing, but still closes the popover. The colour picker
            // likewise skips null.
            if (chosen) changeLook({ icon: chosen });
            setPicking(false);
          }}
        />
        <ColorPicker
          label={`Colour for ${name}`}
          allowNeutral={false}
          value={colour}
          onChange={(chosen) => chosen !== null && changeLook({ colour: chosen })}
        />
      </div>
      <div className={styles.buttons}>
        {directions.map(([word, step]) => (
          <Button
            key={word}
            variant="ghost"
            size="sm"
            aria-label={`Move ${name} ${word}`}
            disabled={!order.canStep(flag, step)}
            onClick={() => order.step(flag, step)}
          >
            Move {word}
          </Button>
        ))}
      </div>
      <RecordFailureLine record={record}>{failed}</RecordFailureLine>
      <SaveFailureLine saving={changing}>{failed}</SaveFailureLine>
      <div className={styles.buttons}>
        {!flag.builtin && (
          <Button
            variant="ghost"
            size="sm"
            onClick={() => {
              // Closing comes first, so the list has already let go of this uuid when the removal
              // starts.
              onClose();
              remove.mutate(uuid);
            }}
          >
            Remove this flag
          </Button>
        )}
        <Button variant="ghost" size="sm" onClick={onClose}>
          Close editor
        </Button>
      </div>
    </div>
  );
}
