/*
 * Lets the user tick files already on the server and add them in one go. Without search text it
 * lists `files` from the parent; with text it lists what the server finds, narrowed again by name.
 * Ticks are kept apart from the listing and reach the parent only through `onAdd`, when the button
 * is pressed.
 */
import { useState } from 'react';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { useFileViewer } from '#/ui/files/FileViewer.tsx';
import { type ChatFile, fileSizeLine } from '#/ui/files/records.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useChatFileSearch } from './client.ts';
import { FileWords } from './FileChip.tsx';
import styles from './ServerFilePicker.module.css';
import { ChatFileThumbnail } from './thumbnails.tsx';

interface ServerFilePickerProps {
  files: readonly ChatFile[];
  /** The files that are already attached. */
  existing: readonly ChatFile[];
  /** Receives the files in the order in which they were selected. */
  onAdd: (files: ChatFile[]) => void;
  /**
   * This and `error` describe the loading of `files`; the search has its own state.
   */
  loading: boolean;
  error: boolean;
}

/**
 * Sets the order of the sections. A file whose origin is not listed here is not shown.
 */
const sections = [
  { origin: 'uploaded', title: 'Uploaded' },
  { origin: 'made', title: 'Made by Ostrel' },
] as const;

/** Selects from the files that are already on the server. */
export function ServerFilePicker({
  files,
  existing,
  onAdd,
  loading,
  error,
}: ServerFilePickerProps) {
  const [typed, setTyped] = useState('');
  // Spaces alone do not start a search.
  const text = typed.trim();
  // Holds whole records rather than ids, so a ticked file can still be added after a new search no
  // longer lists it.
  const [selected, setSelected] = useState<ChatFile[]>([]);
  const search = useChatFileSearch(text);
  const isSearching = text !== '';
  const listed = isSearching ? (search.data?.files ?? []) : files;
  // While a new search loads, the previous results are still there. Going from "pl" to "pla", this
  // keeps "Plan.pdf" and hides "Apple.pdf" at once.
  const shown = listed.filter(({ name }) => name.toLowerCase().includes(text.toLowerCase()));
  // Leftover results count as loading, so "No files found" waits until the server has answered for
  // the current text.
  const isLoading = loading || (isSearching && (search.isPending || search.isPlaceholderData));
  const hasFailed = error || (isSearching && search.isError);

  // A ticked file goes to the end, which gives `onAdd` its order. Unticking compares ids, because
  // a refetch can bring a new object for the same file.
  const select = (file: ChatFile, ticked: boolean) =>
    setSelected(ticked ? [...selected, file] : selected.filter(({ id }) => id !== file.id));

  return (
    <div className={styles.picker}>
      <SearchBox label="Search files" value={typed} onChange={setTyped} />
      <div className={styles.list}>
        {hasFailed && (
          <ReadFailure isFirst={!shown.length}>
            Could not load your files. Close and try again.
          </ReadFailure>
        )}
        {sections.map(({ origin, title }) => {
          const own = shown.filter((file) => file.origin === origin);
          if (own.length === 0) return null;
          return (
            <section key={origin} aria-label={title}>
              <h3 className={styles.heading}>{title}</h3>
              {own.map((file) => (
                <FileRow
                  key={file.id}
                  file={file}
                  attached={existing.some(({ id }) => id === file.id)}
                  selected={selected.some(({ id }) => id === file.id)}
                  onSelect={(ticked) => select(file, ticked)}
                />
              ))}
            </section>
          );
        })}
        {isLoading && <LoadingLine>Loading files…</LoadingLine>}
        {!isLoading && !hasFailed && shown.length === 0 && (
          <p className={styles.nothing} role="status">
            No files found
          </p>
        )}
      </div>
      <Button disabled={selected.length === 0} onClick={() => onAdd(selected)}>
        Add {selected.length > 0 ? plural(selected.length, 'file') : 'files'}
      </Button>
    </div>
  );
}

interface FileRowProps {
  file: ChatFile;
  attached: boolean;
  selected: boolean;
  onSelect: (ticked: boolean) => void;
}

/**
 * An attached file appears ticked and locked: it can be opened here but not selected again or
 * removed.
 */
function FileRow({ file, attached, selected, onSelect }: FileRowProps) {
  const viewer = useFileViewer();
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={styles.open}
        aria-label={`Open ${file.name}`}
        onClick={() => viewer?.open(file)}
      >
        <ChatFileThumbnail file={file} />
        <FileWords name={file.name} line={describe(file)} />
      </button>
      <Checkbox
        label={`Select ${file.name}`}
        hideLabel
        checked={attached || selected}
        disabled={attached}
        onChange={onSelect}
      />
    </div>
  );
}

const kindWords = { image: 'photo', pdf: 'PDF', word: 'Word', text: 'text' };

/** "3 Mar · photo · 1.4 MB", "3 Mar · 2 pages · 80 KB" */
function describe(file: ChatFile): string {
  // The kind is named only for a file without a page count; `filter(Boolean)` then drops the
  // `false` that a page count leaves.
  const day = deviceDateText(file.created_at, { day: 'numeric', month: 'short' });
  return [day, !file.pages && kindWords[file.kind], fileSizeLine(file)].filter(Boolean).join(' · ');
}
