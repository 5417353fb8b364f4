/*
 * Sums up one entry of a day as a card: its local time and kind, the first blocks of its text, its
 * recordings and a link to the whole entry. The reflection is fetched separately by the entry's
 * id, only to name the kind.
 */
import { ArrowRight } from 'lucide-react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { localTimeLabel } from '../days.ts';
import shared from '../journal.module.css';
import { dayPath, entryPath } from '../paths.ts';
import { entryKindLabel, entryText, type JournalEntry } from '../records.ts';
import { useEntryReflection } from '../reflection/client.ts';
import { VoiceNotes } from '../VoiceNotes.tsx';
import styles from './calendar.module.css';

interface CompactEntryRowProps {
  journal: string;
  entry: JournalEntry;
  /**
   * Travels in the link's state and not in its address, so that the entry's screen can tell which
   * day the user came from.
   */
  day: string;
}

export function CompactEntryRow({ journal, entry, day }: CompactEntryRowProps) {
  const time = localTimeLabel(entry.occurred_at);
  const reflection = useEntryReflection(entry.id).data;
  // Until the reflection has loaded, or if there is none, the preset name stored with the entry is
  // used, so the row needs no loading state. The header leaves out the kind "Note".
  const kind = entryKindLabel(entry, reflection?.preset.name ?? entry.preset_name);
  // An unsaved entry is inert, so neither its link nor its players can be pressed or focused.
  return (
    <article
      aria-label={`Entry at ${time}`}
      className={classes(shared.card, shared.stack)}
      inert={isUnsaved(entry.id)}
    >
      <header className={styles.ends}>
        <p className={shared.quiet}>
          <time dateTime={entry.occurred_at}>{time}</time>
          {kind !== 'Note' && ` · ${kind}`}
        </p>
        <Button asChild variant="link" size="sm">
          <Link
            to={entryPath(entry.id)}
            state={{ fromDay: dayPath(day) }}
            aria-label={`Open entry at ${time}`}
          >
            Read entry <ArrowRight size={14} aria-hidden="true" />
          </Link>
        </Button>
      </header>
      <MarkdownView source={entryText(entry)} maxBlocks={3} />
      <VoiceNotes journal={journal} entry={entry} />
    </article>
  );
}
