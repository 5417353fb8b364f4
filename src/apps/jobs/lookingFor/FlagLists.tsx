/*
 * Shows good signs and issues in two panels that are filled from the same array of flags. Which
 * flag is being edited and which kind is being added is held above both panels, so at most one
 * editor and one creator are open at a time. A flag that was just added normally opens in the
 * editor.
 */
import { useState } from 'react';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useFlags } from '../client.ts';
import { JobsLoadState, SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobFlag } from '../records.ts';
import { FlagCreator } from './FlagCreator.tsx';
import { FlagEditor } from './FlagEditor.tsx';
import styles from './LookingFor.module.css';
import { AddEntryButton, OrderedEntry } from './OrderedEntry.tsx';
import { useOrder } from './useOrder.ts';

/**
 * `as const` keeps each `kind` a literal, which lets it be compared with a flag's kind and passed
 * to the creator. The panels appear in this order.
 */
const panels = [
  {
    kind: 'good',
    name: 'Good signs',
    hint: 'Drag to order · the top weighs most',
    add: 'Add a good sign',
  },
  { kind: 'issue', name: 'Issues', hint: 'Shown when they apply', add: 'Add an issue' },
] as const;

/**
 * `Lists` is a component of its own so that its hooks start with loaded flags.
 */
export function FlagLists() {
  return (
    <JobsLoadState read={useFlags()} room="flags" guess={400}>
      {(flags) => <Lists flags={flags} />}
    </JobsLoadState>
  );
}

function Lists({ flags }: { flags: JobFlag[] }) {
  // One order covers both kinds; entries and editors of either panel receive the same object.
  const order = useOrder('flags', flags);
  // Holds the uuid and not the flag, so the editor is given the current record after each save.
  // Pressing the open entry again sets it to undefined and closes it.
  const [edited, setEdited] = useState<string>();
  // A single value for both panels: starting an issue while the creator for a good sign is open
  // closes that one.
  const [adding, setAdding] = useState<JobFlag['kind']>();
  return (
    <div className={look.pair}>
      {panels.map(({ kind, name, hint, add }) => (
        <Panel key={kind} name={name}>
          <p className={styles.hint}>{hint}</p>
          <ul className={styles.entries}>
            {flags
              .filter((flag) => flag.kind === kind)
              .map((flag) => (
                <OrderedEntry
                  key={flag.uuid}
                  entry={flag}
                  order={order}
                  label={`Edit ${flag.name}`}
                  icon={<AppIcon icon={flag.icon} color={flag.colour} size="md" />}
                  onToggle={() => setEdited(edited === flag.uuid ? undefined : flag.uuid)}
                >
                  {edited === flag.uuid && (
                    <FlagEditor flag={flag} order={order} onClose={() => setEdited(undefined)} />
                  )}
                </OrderedEntry>
              ))}
          </ul>
          {adding === kind ? (
            <FlagCreator
              kind={kind}
              onCancel={() => setAdding(undefined)}
              onAdded={({ uuid }) => {
                // The save may finish after the user has moved on, so the updater looks at the
                // state of that moment. If a good sign is stored while the creator for issues is
                // already open, `open` is 'issue' and stays; only the creator that made this flag
                // is closed.
                setAdding((open) => (open === kind ? undefined : open));
                // Whoever is in the editor of another flag by now goes on there.
                setEdited((open) => (open && document.activeElement?.closest('li') ? open : uuid));
              }}
            />
          ) : (
            <AddEntryButton onClick={() => setAdding(kind)}>{add}</AddEntryButton>
          )}
          <SaveFailureLine saving={order.saving}>
            Could not reorder flags. Try again.
          </SaveFailureLine>
        </Panel>
      ))}
    </div>
  );
}
