import {
  memo,
  type ReactNode,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useMemo,
  useRef,
  useState,
} from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { bringIntoView } from '#/ui/kit/whenDrawn.ts';
import { findNote } from '../ancestors.ts';
import { NoteEditor, type NoteEditorHandle } from '../editor/NoteEditor.tsx';
import { NoteScreen } from '../NoteScreen.tsx';
import { noPages } from '../notebook.ts';
import { editedLine } from '../texts.ts';
import { newEntry } from '../useListedNotebook.ts';
import { useNotebook } from '../useNotebook.ts';
import { LinkedFrom, NoteLinksPanel } from './NoteLinksPanel.tsx';
import styles from './NotePage.module.css';
import { PageIconButton } from './PageIconButton.tsx';
import { PageTools, type Panel } from './PageTools.tsx';
import { RevisionsPanel } from './RevisionsPanel.tsx';
import { SaveFailure, SaveIndicator } from './SaveState.tsx';
import { SubPages } from './SubPages.tsx';
import { TitleField } from './TitleField.tsx';
import { type ReadPage, useNoteDraft } from './useNoteDraft.ts';

/** The screen on which a page is read and edited. */
export function NotePage(page: Omit<ReadPage, 'onReplaced'>) {
  const { id, initial, newNote } = page;
  const entries = useNotebookWith(id, initial.title, newNote?.parentId ?? null);
  const entry = findNote(entries, id);
  const editor = useRef<NoteEditorHandle>(null);
  const { draft, keeper } = useNoteDraft({
    ...page,
    onReplaced: (body, before) => editor.current?.replace(body, before) ?? false,
  });
  const [panel, setPanel] = useState<Panel>();
  // Counting the words of a long page can wait until the typed key is rendered.
  const countedBody = useDeferredValue(draft.body);
  usePageTitle(draft.title);

  const titled = newNote?.title;
  // An untitled page is begun in its title.
  useEffect(() => {
    // React can't draw the editor's first text box during an effect.
    if (titled) queueMicrotask(() => editor.current?.focus());
  }, [titled]);

  const isNew = isUnsaved(id);
  /** What works on the server's page. */
  const onceCreated = (part: ReactNode) => (
    <fieldset disabled={isNew} className={styles.part}>
      {part}
    </fieldset>
  );

  const tools = (
    <>
      <SaveIndicator status={isNew && draft.status === 'saved' ? 'saving' : draft.status} />
      {onceCreated(
        <PageTools id={id} entry={entry} keeper={keeper} panel={panel} setPanel={setPanel} />,
      )}
    </>
  );

  return (
    <NoteScreen entries={entries} currentId={id} tools={tools}>
      <div className={styles.head}>
        <div className={styles.titleRow}>
          {entry && onceCreated(<PageIconButton entry={entry} />)}
          <TitleField
            title={draft.title}
            initialTitle={initial.title}
            onChange={(title) => keeper.change({ title })}
            onEnter={() => editor.current?.focus()}
          />
        </div>
        {onceCreated(<SubPages id={id} />)}
        <EditedLine savedAt={draft.savedAt} body={countedBody} />
      </div>
      <SaveFailure draft={draft} onRetry={keeper.retry} onReload={keeper.reload} />
      {panel && (
        <aside
          key={panel}
          // Its button is sticky, so the user may be far down the page.
          ref={bringIntoView}
          className={styles.panel}
          aria-label={panel === 'history' ? 'Note history' : 'Note links'}
        >
          {panel === 'history' ? (
            <RevisionsPanel id={id} keeper={keeper} onRestored={() => setPanel(undefined)} />
          ) : (
            <NoteLinksPanel id={id} entries={entries} />
          )}
        </aside>
      )}
      <NoteEditor
        ref={editor}
        body={draft.body}
        entries={entries}
        onChange={(body) => keeper.change({ body })}
      />
      {!isNew && <LinkedFrom id={id} entries={entries} />}
    </NoteScreen>
  );
}

const EditedLine = memo(function EditedLine({ savedAt, body }: { savedAt: string; body: string }) {
  return <p className={styles.facts}>{editedLine(savedAt, useNow(), body)}</p>;
});

/**
 * A page created elsewhere, by the assistant for example, may be missing from the cached list. A new one
 * stands in it before the server has it.
 */
function useNotebookWith(id: string, title: string, parentId: string | null) {
  const { data, refetch } = useNotebook();
  const catchUp = useEffectEvent(() => {
    if (data && !isUnsaved(id) && findNote(data, id)?.name !== title)
      refetch({ cancelRefetch: false });
  });
  useEffect(() => catchUp(), []);
  return useMemo(() => {
    if (!data || !isUnsaved(id)) return data ?? noPages;
    return [...data, newEntry(id, title, parentId)];
  }, [data, id, title, parentId]);
}
