/*
 * Lists entries from earlier years with their age, title and preview. The outer component holds
 * the room while `entries` is undefined and puts nothing into it if the list is empty, so the
 * inner one is only rendered with at least one entry.
 */
import { History } from 'lucide-react';
import { Link } from 'react-router';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { entryPath } from '../paths.ts';
import type { JournalEntry } from '../records.ts';
import { entryPreview, entryTitle } from '../summary.ts';
import styles from './feed.module.css';

interface OnThisDayProps {
  /** Undefined while they are loading. */
  entries: readonly JournalEntry[] | undefined;
  today: string;
}

export function OnThisDay({ entries, today }: OnThisDayProps) {
  return (
    <KeptRoom name="on this day" isWaiting={!entries}>
      {entries && entries.length > 0 && <Anniversaries entries={entries} today={today} />}
    </KeptRoom>
  );
}

function Anniversaries({ entries = [], today }: OnThisDayProps) {
  return (
    <aside aria-label="On this day" className={styles.onThisDay}>
      {entries.map((entry) => {
        // Only the calendar years count: 2026-03-09 and an entry from 2024 give 2. `getFullYear`
        // uses the device's time zone, so an entry close to New Year belongs to its local year.
        const years = Number(today.slice(0, 4)) - new Date(entry.occurred_at).getFullYear();
        const preview = entryPreview(entry);
        // The separate link group lets the scroll memory tell this link from a feed link to the
        // same entry.
        return (
          <div key={entry.id} className={styles.anniversary}>
            <p className={styles.label}>
              <History size={14} strokeWidth={1.75} aria-hidden="true" />
              {years === 1 ? 'One year ago today' : `${years} years ago`}
            </p>
            <h2 className={styles.title}>
              <Link to={entryPath(entry.id)} state={{ fromHistory: true }} data-group="anniversary">
                <span className={styles.twoLines}>{entryTitle(entry)}</span>
              </Link>
            </h2>
            {preview && <p className={styles.preview}>{preview}</p>}
          </div>
        );
      })}
    </aside>
  );
}
