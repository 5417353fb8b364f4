/*
 * Offers two ways to a first page: the button passed in as a child, and a link to the chat that
 * carries a drafted request in its router state.
 */
import { Sparkles } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { Link } from 'react-router';
import { chatHandoffState } from '#/apps/chat/shared/handoff.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { NoteIcon } from '../NoteIcon.tsx';
import styles from './home.module.css';

/** Its child is the button that creates the first page. */
export function EmptyNotebook({ children }: { children: ReactNode }) {
  // The id is unique for each instance, so the section takes its accessible name from its own
  // heading even if another one is mounted.
  const headingId = useId();
  return (
    <section className={styles.empty} aria-labelledby={headingId}>
      <NoteIcon variant="tile" size="lg" />
      <h2 id={headingId}>Nothing here yet</h2>
      <p>Pages you write, or ask Ostrel to write, will show up here.</p>
      <div className={styles.buttons}>
        {children}
        <Button asChild variant="ghost" size="sm">
          <Link
            to="/chat"
            state={chatHandoffState({ kind: 'draft', text: 'Help me write a page.' })}
          >
            <Sparkles size={16} aria-hidden="true" />
            Ask Ostrel to write one
          </Link>
        </Button>
      </div>
    </section>
  );
}
