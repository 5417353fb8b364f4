/*
 * Shows the editing screen of a note and bridges the time until the editor has been fetched and
 * built. An effect builds the editor into an empty div whenever `builds` changes, and `built` then
 * holds the result or 'failed'. Until then a plain text box can take the typing, which is handed
 * over once the editor is ready. A long page starts with `builds` at 0 and is shown as plain text
 * until the reader asks for the editor.
 */
import {
  type Ref,
  useEffect,
  useEffectEvent,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { useNavigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { fetchNow, fetchWhenIdle } from '#/ui/kit/idleFetches.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { notePath } from '../paths.ts';
import type { Notebook } from '../records.ts';
import type { BuiltEditor, Formatting } from './buildEditor.ts';
import { isTooLong } from './cuts.ts';
import { LinkSuggestions } from './LinkSuggestions.tsx';
import { LongText } from './LongText.tsx';
import styles from './NoteEditor.module.css';
import { NoteToolbar } from './NoteToolbar.tsx';
import type { Suggestions } from './wikiLinkAutocomplete.ts';

/** By far the largest part of Notes, and only this screen needs it. */
const fetchEditor = () => import('./buildEditor.ts');
fetchWhenIdle(fetchEditor);

export interface NoteEditorHandle {
  focus: () => void;
  /** Works like that of the editor, also before this is ready. */
  replace: BuiltEditor['replace'];
}

interface NoteEditorProps {
  ref: Ref<NoteEditorHandle>;
  /** Used only when the editor is built. */
  body: string;
  entries: Notebook;
  /**
   * Gets the whole text of the note, from the early text box as well as from the editor.
   */
  onChange: (markdown: string) => void;
}

/** Edits a page's Markdown as formatted text. */
export function NoteEditor({ ref, body, entries, onChange }: NoteEditorProps) {
  const navigate = useNavigate();
  const { navigation } = usePlatform();
  const area = useRef<HTMLDivElement>(null);
  const earlyBox = useRef<HTMLTextAreaElement>(null);
  const listId = useId();
  // Decided once, from the first body, so the page does not change its mode while it grows.
  const [isLong] = useState(() => isTooLong(body));
  /** The editor of a long page is built only on request. */
  const [builds, setBuilds] = useState(isLong ? 0 : 1);
  const [built, setBuilt] = useState<BuiltEditor | 'failed'>();
  const [formatting, setFormatting] = useState<Formatting>({ marks: [], heading: 0 });
  const [suggestions, setSuggestions] = useState<Suggestions>();
  /** What was typed before the editor was ready, and the body as it was before that. */
  const [early, setEarly] = useState<{ typed: string; body: string }>();
  const editor = built === 'failed' ? undefined : built;

  // Gives the build effect the latest props without making them its dependencies; otherwise a
  // change of `body` or `entries` would tear the editor down. The body from before the early
  // typing comes first, because the typed text is inserted separately and would otherwise appear
  // twice.
  const now = useEffectEvent(() => ({
    body: early?.body ?? body,
    entries,
    onChange,
    navigate,
    navigation,
  }));
  useEffect(() => {
    const root = area.current;
    if (!root || builds === 0) return;
    // Cleared on cleanup, so a build that is overtaken neither starts after the fetch, reports
    // changes nor takes over the screen.
    let isWanted = true;
    const building = fetchNow(fetchEditor).then(({ buildEditor }) => {
      if (!isWanted) return;
      return buildEditor(root, now().body, {
        listId,
        entries: () => now().entries,
        onChange: (markdown) => isWanted && now().onChange(markdown),
        onFormatting: setFormatting,
        onSuggestions: setSuggestions,
        openNote: (id, inNewTab) =>
          inNewTab ? window.open(notePath(id), '_blank', 'noopener') : now().navigate(notePath(id)),
        openExternal: (address) => now().navigation.openExternal(address),
      });
    });
    const takeOver = (done: BuiltEditor | undefined) => {
      if (!done || !isWanted) return;
      const box = earlyBox.current;
      // Focus moves only if the user was in the text box, so a finished build does not pull it
      // away from elsewhere.
      if (box === document.activeElement) done.focus();
      if (box) done.begin(box.value);
      // Synchronously: no key may get lost between the text box and the editor.
      flushSync(() => {
        setEarly(undefined);
        setBuilt(done);
      });
    };
    building.then(takeOver, () => setBuilt('failed'));
    return () => {
      isWanted = false;
      // The build may still be running here, so destroying waits for its result. After a failed
      // build there is no editor to destroy, and only what it left in the div is removed.
      building.then(
        (done) => done?.destroy(),
        () => root.replaceChildren(),
      );
    };
  }, [builds, listId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the editor gets the new list by itself.
  useEffect(() => editor?.followNotebook(), [editor, entries]);

  // The new count makes the effect clean up and build once more, from the body that is current by
  // then.
  const buildAgain = () => {
    setBuilt(undefined);
    setBuilds(builds + 1);
  };

  // Without a dependency list the handle is renewed on each render, so its methods see the current
  // `editor`, `early` and `builds`.
  useImperativeHandle(ref, () => ({
    focus: () => {
      // The text box must be in the page before the next line can focus it. An existing `early` is
      // kept, so focusing again does not lose what was typed.
      if (!editor) flushSync(() => setEarly(early ?? { typed: '', body }));
      (editor ?? earlyBox.current)?.focus();
      editor?.begin();
    },
    replace: (text, before) => {
      if (editor) return editor.replace(text, before);
      // Merging with `before` needs the editor's document, so this is refused until there is one.
      if (before !== undefined) return false;
      // `text` is not used on this path: the early typing is dropped, and a rebuild reads the
      // `body` prop.
      setEarly(undefined);
      if (builds > 0) buildAgain();
      return true;
    },
  }));

  return (
    <section className={styles.editor} aria-label="Note editor">
      <NoteToolbar editor={editor} formatting={formatting} />
      {early && (
        <GrowingTextArea
          bare
          ref={earlyBox}
          className={styles.early}
          aria-label="Text for the note"
          value={early.typed}
          onChange={(typed) => {
            // `early.body` stays as it was before the typing, so each key joins the two afresh:
            // "Hi" typed before "Old" gives "Hi", a blank line and "Old". An empty part is left
            // out together with its blank line.
            setEarly({ ...early, typed });
            // Put into the draft at once, in case the editor never loads.
            onChange([typed, early.body].filter(Boolean).join('\n\n'));
          }}
        />
      )}
      {!built && builds > 0 && <LoadingLine>Loading editor…</LoadingLine>}
      {!built && isLong && (
        <LongText body={early?.body ?? body} isOpening={builds > 0} onOpen={() => setBuilds(1)} />
      )}
      {built === 'failed' && (
        <Failure action={{ label: 'Retry editor', run: buildAgain }}>
          The editor could not load. Your note is still saved.
        </Failure>
      )}
      <div ref={area} hidden={built === 'failed'} />
      {suggestions && <LinkSuggestions id={listId} suggestions={suggestions} />}
    </section>
  );
}
