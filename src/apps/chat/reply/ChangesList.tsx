/*
 * Lists the changes of a reply, folded to the first three when there are more than four.
 * `listedChanges` picks and orders them, so an empty result draws nothing even if `changes` had
 * entries.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { takeFocus } from '#/ui/kit/whenDrawn.ts';
import { ChangeRow } from './ChangeRow.tsx';
import styles from './ChangesList.module.css';
import { listedChanges, type SavedChange } from './changes.ts';

/** What a reply saved in the apps. */
export function ChangesList({ changes }: { changes: readonly SavedChange[] }) {
  const [unfolded, setUnfolded] = useState(false);
  const listed = listedChanges(changes);
  if (listed.length === 0) return null;
  // Five changes fold to three and "2 more changes"; four are shown whole, so the plural on the
  // button is right for every folded list.
  const folded = listed.length > 4 && !unfolded;
  // Unfolding removes the button that was pressed, so the list becomes focusable and takes the
  // focus instead.
  return (
    <div className={styles.frame}>
      <ul
        className={styles.list}
        aria-label="Changes"
        tabIndex={unfolded ? 0 : undefined}
        ref={unfolded ? takeFocus : undefined}
      >
        {(folded ? listed.slice(0, 3) : listed).map((change) => (
          <li key={change.key}>
            <ChangeRow change={change} />
          </li>
        ))}
      </ul>
      {folded && (
        <button type="button" className={styles.more} onClick={() => setUnfolded(true)}>
          <ChevronDown size={16} aria-hidden="true" />
          {listed.length - 3} more changes
        </button>
      )}
    </div>
  );
}
