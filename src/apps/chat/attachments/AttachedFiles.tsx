/*
 * Splits a message's files by kind and draws each as a chip, with the pictures grouped in a box of
 * their own.
 */
import type { ChatFile } from '#/ui/files/records.ts';
import styles from './AttachedFiles.module.css';
import { FileChip } from './FileChip.tsx';

interface AttachedFilesProps {
  files?: readonly ChatFile[] | undefined;
  compact?: boolean;
}

/** The files of a sent or queued message, the pictures first. */
export function AttachedFiles({ files = [], compact = false }: AttachedFilesProps) {
  // Without this, a message with no files would still get an empty fieldset, labelled for
  // assistive technology.
  if (files.length === 0) return null;
  const chip = (file: ChatFile) => <FileChip key={file.id} file={file} compact={compact} />;
  const pictures = files.filter((file) => file.kind === 'image');
  return (
    <fieldset className={styles.files} aria-label="Attached files">
      {pictures.length > 0 && <div className={styles.pictures}>{pictures.map(chip)}</div>}
      {files.filter((file) => file.kind !== 'image').map(chip)}
    </fieldset>
  );
}
