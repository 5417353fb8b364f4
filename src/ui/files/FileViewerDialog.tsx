/*
 * Shows one file in a dialog, with its path, extracted text and origin beside it. It starts from
 * the record that it was given and changes to the fetched one when that is at least as new. The
 * record's `updated_at` goes along as the version with each read of the file's bytes, so a
 * rewritten file is loaded anew, while the text is read by id alone. The dialog has no open state
 * of its own: it calls `onClose`, and the owner has to unmount it.
 */
import { Dialog } from '@base-ui/react/dialog';
import { FileText, X } from 'lucide-react';
import { useId, useRef } from 'react';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { useBackClosesDialog } from '#/ui/dialogs/backClosesDialog.ts';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useChatFile, useChatFileBlob, useChatFilePicture, useChatFileText } from './client.ts';
import { DownloadShareButtons } from './DownloadShareButtons.tsx';
import styles from './FileViewerDialog.module.css';
import { LazyPageImage } from './LazyPageImage.tsx';
import { type ChatFile, fileSizeLine } from './records.ts';

export interface FileViewerDialogProps {
  file: ChatFile;
  onClose: () => void;
}

/** A file, beside the text and details that the server extracted from it. */
export function FileViewerDialog({ file: known, onClose }: FileViewerDialogProps) {
  // `known` is shown at once and stays if the read fails, so an error only adds a message above
  // the details.
  const { file, isError } = useChatFile(known);
  // Loaded for files of every kind, because the header's buttons save or share these bytes. For an
  // image, `Picture` asks for the same id, "content" and version, and so for the same cache entry.
  const content = useChatFileBlob(file.id, 'content', true, file.updated_at);
  // Gets the focus when the dialog opens, so the arrow keys can scroll the file without a Tab
  // first.
  const fileColumn = useRef<HTMLElement>(null);
  useBackClosesDialog(true, onClose);
  return (
    <Dialog.Root open onOpenChange={(open) => !open && onClose()}>
      <DialogPortal>
        <Dialog.Popup className={styles.frame} initialFocus={fileColumn}>
          <div className={styles.header}>
            <Dialog.Title className={styles.title}>{file.name}</Dialog.Title>
            <DownloadShareButtons
              blob={content.data}
              url={content.url}
              name={file.name}
              contentType={file.content_type}
              canShare
            />
            <IconButton label="Close file" onClick={onClose}>
              <X size={18} strokeWidth={1.75} aria-hidden="true" />
            </IconButton>
          </div>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to scroll it. */}
          <section ref={fileColumn} className={styles.file} aria-label={file.name} tabIndex={0}>
            <FileOnView file={file} />
          </section>
          <div className={styles.details}>
            {isError && <Failure>Could not load the file details.</Failure>}
            <FileDetails file={file} />
          </div>
        </Dialog.Popup>
      </DialogPortal>
    </Dialog.Root>
  );
}

/**
 * Pages after these are only counted: a PDF of 42 pages gets 30 images and the line "12 more
 * pages".
 */
const mostPages = 30;

function FileOnView({ file }: { file: ChatFile }) {
  if (file.kind === 'image') return <Picture file={file} />;
  if (file.kind === 'pdf') {
    // Without a page count, the first page is still tried. A count of 0 stays 0 and gives no
    // images.
    const pages = file.pages ?? 1;
    return (
      <div className={styles.pages}>
        {Array.from({ length: Math.min(pages, mostPages) }, (_, index) => (
          <LazyPageImage
            // biome-ignore lint/suspicious/noArrayIndexKey: a page is identified by its number.
            key={index}
            fileId={file.id}
            page={index + 1}
            version={file.updated_at}
          />
        ))}
        {pages > mostPages && <p className={styles.morePages}>{pages - mostPages} more pages</p>}
      </div>
    );
  }
  // The kinds "word" and "text" end up here. Their content can be read among the details, so a
  // card with name and size is enough.
  return (
    <div className={styles.card}>
      <FileText size={48} strokeWidth={1.25} aria-hidden="true" />
      <strong>{file.name}</strong>
      <span>{fileSizeLine(file)}</span>
    </div>
  );
}

function Picture({ file }: { file: ChatFile }) {
  const { picture, isError } = useChatFilePicture(file.id, 'content', true, file.updated_at);
  // Comes before the error check, so a picture that is there stays on view. If the browser can't
  // decode it, its `onError` takes `picture` away and sets `isError`, and the message replaces the
  // broken image.
  if (picture) return <img {...picture} className={styles.picture} alt={file.name} />;
  if (isError) return <Failure>Could not load this picture.</Failure>;
  return <LoadingLine>Loading picture…</LoadingLine>;
}

/**
 * Without `as const` the values would widen to `string`, which the `Intl` date options don't
 * accept.
 */
const dayAndTime = {
  day: 'numeric',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
} as const;

function FileDetails({ file }: { file: ChatFile }) {
  // Requested even if `text_state` is "none"; that state only decides what is shown inside
  // `Loaded`.
  const text = useChatFileText(file.id);
  const narrow = useNarrowScreen();
  // Generated ids tie each section to its heading without clashing with others on the page.
  const textTitle = useId();
  const chatTitle = useId();
  return (
    <>
      <div className={styles.path}>
        <span>{file.path}</span>
        <CopyButton text={file.path} label="Copy file path" />
      </div>
      <section className={styles.section} aria-labelledby={textTitle}>
        <h3 id={textTitle}>What Ostrel read from it</h3>
        <Loaded read={text} loading="Loading text…" failed="Could not load the text.">
          {(read) =>
            file.text_state === 'none' ? (
              <p>No text found</p>
            ) : (
              <>
                <span className={styles.caption}>Text</span>
                {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard has to scroll it. */}
                <pre className={styles.text} tabIndex={0}>
                  {read.text}
                </pre>
                {read.truncated && <span className={styles.caption}>Showing the first part</span>}
              </>
            )
          }
        </Loaded>
        {file.kind === 'image' && file.note && (
          <>
            <span className={styles.caption}>You said</span>
            <p>{file.note}</p>
          </>
        )}
      </section>
      {!narrow && file.sent_in && (
        <section className={styles.section} aria-labelledby={chatTitle}>
          <h3 id={chatTitle}>Sent in</h3>
          <p>
            {file.sent_in.title} · {deviceDateText(file.sent_in.sent_at, dayAndTime)}
          </p>
        </section>
      )}
    </>
  );
}
