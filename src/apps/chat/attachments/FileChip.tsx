/*
 * Draws a server file as a button that opens it in the viewer. A picture is shown by its thumbnail
 * alone, with its name left to the tooltip and the accessible label; other kinds get a small
 * thumbnail beside `FileWords`, which other components also use for their own rows.
 */
import { useFileViewer } from '#/ui/files/FileViewer.tsx';
import { type ChatFile, fileSizeLine } from '#/ui/files/records.ts';
import styles from './FileChip.module.css';
import { ChatFileThumbnail } from './thumbnails.tsx';

/** A file that opens in the viewer. */
export function FileChip({ file, compact = false }: { file: ChatFile; compact?: boolean }) {
  // Can be missing, in which case a click does nothing.
  const viewer = useFileViewer();
  // `compact` matters only for pictures: other kinds look the same with or without it.
  const isPicture = file.kind === 'image';
  return (
    <button
      type="button"
      className={isPicture ? styles.picture : styles.chip}
      aria-label={`Open ${file.name}`}
      title={file.name}
      onClick={() => viewer?.open({ ...file, sent_in: file.sent_in ?? null })}
    >
      {isPicture ? (
        <ChatFileThumbnail file={file} size={compact ? 'compact' : 'large'} />
      ) : (
        <>
          <ChatFileThumbnail file={file} size="small" />
          <FileWords name={file.name} line={fileSizeLine(file)} />
        </>
      )}
    </button>
  );
}

/** A file's name over a line about it. */
export function FileWords({ name, line }: { name: string; line: string }) {
  return (
    <span className={styles.words}>
      <span className={styles.name}>{name}</span>
      <span className={styles.line}>{line}</span>
    </span>
  );
}
