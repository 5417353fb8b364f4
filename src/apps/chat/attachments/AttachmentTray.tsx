/*
 * Shows the files waiting to go out with a message and lets the user open, remove, retry or
 * annotate them. It keeps no list of its own: removals and retries go through `attachments`, and
 * the changed list comes back as props. An entry with a finished upload becomes a `FileChip`,
 * while the others go to `Unready`, which shows progress, a reason or a way to retry. `onNote`
 * hands a ready picture without text or note to the parent, which asks for the words.
 */
import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import type { ChatFile } from '#/ui/files/records.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import styles from './AttachmentTray.module.css';
import { needsNote } from './attachmentRules.ts';
import type { AttachmentEntry } from './attachmentStore.ts';
import chip from './FileChip.module.css';
import { FileChip, FileWords } from './FileChip.tsx';
import { LocalFileThumbnail } from './thumbnails.tsx';
import type { Attachments } from './useAttachments.ts';

interface AttachmentTrayProps {
  attachments: Attachments;
  onNote: (file: ChatFile) => void;
  disabled: boolean;
}

/** The files that will be sent with the next message. */
export function AttachmentTray({ attachments, onNote, disabled }: AttachmentTrayProps) {
  const list = useRef<HTMLUListElement>(null);
  // Keys stay the same while an entry's status or progress changes, so this value changes only
  // when the end of the list does. It is undefined for an empty list.
  const newest = attachments.entries.at(-1)?.key;
  // Keep files that were just added visible, above all when they are rejected.
  useEffect(() => {
    // Depending on the key rather than on the entries keeps progress reports from pulling the list
    // down while the user scrolls through it.
    if (newest) list.current?.scrollTo({ top: list.current.scrollHeight });
  }, [newest]);

  // Must stay below the hooks, since React needs them to run in the same order on each render,
  // with or without files.
  if (!newest) return null;
  return (
    <fieldset aria-label="Files to attach">
      <ul ref={list} className={styles.tray}>
        {attachments.entries.map((entry) => {
          // Set only once the upload is done, so neither the viewer nor the note button is offered
          // before there is a server record.
          const file = entry.status === 'ready' ? entry.file : undefined;
          return (
            <li key={entry.key} className={styles.item} data-status={entry.status}>
              <div className={styles.file}>
                {file ? (
                  <FileChip file={file} compact />
                ) : (
                  <Unready entry={entry} disabled={disabled} onRetry={attachments.retry} />
                )}
                <IconButton
                  className={styles.remove}
                  label={`Remove ${entry.name}`}
                  disabled={disabled}
                  // The focus stays in the message box.
                  onMouseDown={(event) => event.preventDefault()}
                  onClick={() => attachments.remove(entry.key)}
                >
                  <X size={12} strokeWidth={2.5} aria-hidden="true" />
                </IconButton>
              </div>
              {file && needsNote(file) && (
                <Button variant="link" size="sm" disabled={disabled} onClick={() => onNote(file)}>
                  Add a few words
                </Button>
              )}
            </li>
          );
        })}
      </ul>
    </fieldset>
  );
}

interface UnreadyProps {
  entry: AttachmentEntry;
  disabled: boolean;
  onRetry: (entry: AttachmentEntry) => void;
}

/**
 * The button works only for a failed upload. A rejected one stays disabled and gets no local
 * preview, since sending the same file again would be refused again.
 */
function Unready({ entry, disabled, onRetry }: UnreadyProps) {
  const { name, status, local, reason, progress } = entry;
  const failed = status === 'failed';
  // A failed entry carries no reason, so its text is fixed here. A rejected one shows its reason,
  // and an upload in progress has none and falls through to the last text.
  const line = failed ? 'Not uploaded · Try again' : (reason ?? 'Uploading…');
  return (
    <>
      <button
        type="button"
        className={chip.chip}
        aria-label={failed ? `Retry ${name}` : name}
        aria-description={line}
        disabled={disabled || !failed}
        onClick={() => onRetry(entry)}
      >
        <LocalFileThumbnail file={status === 'rejected' ? undefined : local} />
        <FileWords name={name} line={line} />
      </button>
      {status === 'uploading' && (
        <ProgressBar
          className={styles.progress}
          label={`Uploading ${name}`}
          value={progress}
          max={100}
        />
      )}
    </>
  );
}
