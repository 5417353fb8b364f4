/*
 * Searches inside the text of pages while the parent owns what was typed. The trimmed text goes to
 * the search hook, the hits are checked against the notebook, and what remains is listed with the
 * matches marked. If nothing remains, the query becomes the title of a page to create, which is
 * why the box accepts no more than the longest title.
 */
import { Plus } from 'lucide-react';
import { useRef } from 'react';
import { Link } from 'react-router';
import { useSlashKey } from '#/ui/fields/useSlashKey.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { MarkedMatches } from '#/ui/page/MarkedMatches.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { findNote } from '../ancestors.ts';
import { useNoteSearch } from '../client.ts';
import { NoteIcon } from '../NoteIcon.tsx';
import { notePath } from '../paths.ts';
import { isDocument, longestTitle, type Notebook, type NoteSearchHit } from '../records.ts';
import { markdownPreviewText } from '../texts.ts';
import styles from './home.module.css';

interface NoteSearchProps {
  pages: Notebook;
  text: string;
  onChange: (text: string) => void;
  onCreate: (title: string) => void;
}

export function NoteSearch({ pages, text, onChange, onCreate }: NoteSearchProps) {
  const box = useRef<HTMLInputElement>(null);
  // The box keeps the raw text, so a space can be typed between words, while the search and the
  // new title use the trimmed one. Spaces alone search for nothing.
  const query = text.trim();
  // Called for an empty query too, since a hook can't be conditional. The result is only rendered
  // when there is a query.
  const search = useNoteSearch(query);
  // The ref is read when the callback runs, because the input isn't mounted yet during the first
  // render.
  useSlashKey(() => box.current?.focus());

  return (
    <>
      <div className={styles.search}>
        <SearchBox
          ref={box}
          label="Search inside your pages"
          maxLength={longestTitle}
          value={text}
          onChange={onChange}
          onKeyDown={(event) => event.key === 'Escape' && onChange('')}
        />
        {!text && <kbd className={styles.key}>/</kbd>}
      </div>
      {query && (
        <Loaded read={search} loading="Searching pages…" failed="Search is unavailable.">
          {(found) => {
            // Drops hits that are not documents or that the given notebook lacks. Filtering before
            // the length check lets the offer of a new page appear even if the server found only
            // such entries.
            const hits = found.filter((hit) => isDocument(hit) && findNote(pages, hit.entry_id));
            if (hits.length) return <Hits hits={hits} pages={pages} query={query} />;
            return (
              <div className={styles.empty}>
                <p role="status">No pages mention “{query}”.</p>
                <Button variant="ghost" size="sm" onClick={() => onCreate(query)}>
                  <Plus size={16} aria-hidden="true" />
                  <span className={styles.name}>New page “{query}”</span>
                </Button>
              </div>
            );
          }}
        </Loaded>
      )}
    </>
  );
}

/**
 * Expects hits that were already checked against the notebook, so the icon lookup finds a page for
 * each. The heading counts all hits, though only the first ones may be rendered so far.
 */
function Hits({ hits, pages, query }: { hits: NoteSearchHit[]; pages: Notebook; query: string }) {
  const { shown, end } = useGrowingList(hits.length, { of: query });
  return (
    <section aria-label="Search results">
      <h2 className={styles.heading}>
        {plural(hits.length, 'page mentions', 'pages mention')} “{query}”
      </h2>
      {hits.slice(0, shown).map(({ entry_id, name, snippet }) => (
        <Link key={entry_id} to={notePath(entry_id)} className={styles.hit}>
          <NoteIcon page={findNote(pages, entry_id)} variant="tile" size="md" />
          <span className={styles.hitText}>
            <span className={styles.name}>
              <MarkedMatches text={name} query={query} />
            </span>
            <span className={styles.preview}>
              <MarkedMatches text={markdownPreviewText(snippet ?? '')} query={query} />
            </span>
          </span>
        </Link>
      ))}
      {end}
    </section>
  );
}
