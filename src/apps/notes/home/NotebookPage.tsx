/*
 * Loads the notebook, sorts it once and hands that one array to the summary, the search and both
 * lists. Typed text swaps the lists for search results, and a notebook without live pages gets the
 * empty screen instead of all three.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { NoteScreen } from '../NoteScreen.tsx';
import { newestFirst } from '../notebook.ts';
import type { Notebook } from '../records.ts';
import { formatDaysAgo } from '../texts.ts';
import { useListedNotebook } from '../useListedNotebook.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import { EarlierPages } from './EarlierPages.tsx';
import { EmptyNotebook } from './EmptyNotebook.tsx';
import { NoteSearch } from './NoteSearch.tsx';
import { RecentPages } from './RecentPages.tsx';

/** The start screen of Notes: the search, and all pages, the last edited first. */
export function NotebookPage() {
  const notebook = useListedNotebook();
  const newPage = useNewNotePage();
  // Held here and not in NoteSearch, because it also decides whether the recent and earlier pages
  // show. Text of only spaces leaves them visible.
  const [text, setText] = useState('');
  // Undefined until the data is there, so the header has no summary yet. An empty array still gets
  // one.
  const pages = notebook.data && newestFirst(notebook.data);
  // One element for two places: the tools of the screen, and the empty notebook. Null as parent
  // puts the page at the top level.
  const newPageButton = (
    <Button size="sm" onClick={() => newPage({ parentId: null })}>
      <Plus size={16} aria-hidden="true" />
      New page
    </Button>
  );

  return (
    <NoteScreen tools={newPageButton}>
      <PageHeader title="Notes" summary={pages && summaryOf(pages)} />
      <Loaded read={notebook} loading="Loading pages…" failed="Could not load pages." canRetry>
        {() =>
          pages?.length ? (
            <>
              <NoteSearch
                pages={pages}
                text={text}
                onChange={setText}
                onCreate={(title) => newPage({ parentId: null, title })}
              />
              {!text.trim() && (
                <>
                  <RecentPages pages={pages} />
                  <EarlierPages pages={pages} />
                </>
              )}
            </>
          ) : (
            <EmptyNotebook>{newPageButton}</EmptyNotebook>
          )
        }
      </Loaded>
    </NoteScreen>
  );
}

/**
 * Needs the pages sorted newest first, as it takes the last edit from the first one. If that was
 * yesterday, " · last edit yesterday" follows the count; without pages there is only the count.
 */
function summaryOf(pages: Notebook): string {
  const lastEdit = pages[0] && ` · last edit ${formatDaysAgo(pages[0].updated_at).toLowerCase()}`;
  return plural(pages.length, 'page') + (lastEdit ?? '');
}
