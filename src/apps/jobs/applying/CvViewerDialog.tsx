/*
 * Shows a CV over the whole of its role's context: a header with download buttons, the document,
 * how it was tailored, and a way to edit it in chat. The file's record decides how the document
 * appears: `Pages` shows images of a PDF one at a time, and `WordText` shows the plain text of a
 * Word file. The caller mounts the dialog to open it and unmounts it in `onClose`.
 */
import { ArrowLeft, ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Dialog } from '#/ui/dialogs/Dialog.tsx';
import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { useChatFileBlob, useChatFileMeta, useChatFileText } from '#/ui/files/client.ts';
import { DownloadShareButtons } from '#/ui/files/DownloadShareButtons.tsx';
import { LazyPageImage } from '#/ui/files/LazyPageImage.tsx';
import type { ChatFile } from '#/ui/files/records.ts';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { Fold } from '../Fold.tsx';
import { FailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobRole, RoleFile } from '../records.ts';
import { formatShortDate } from '../texts.ts';
import { EditInChat } from './ApplicationParts.tsx';
import { isWordFile, makerOf, roleFileTitle } from './application.ts';
import styles from './CvViewerDialog.module.css';

interface CvViewerDialogProps {
  job: JobRole;
  file: RoleFile;
  onClose: () => void;
}

/**
 * `open` is constant, so a change reported by the dialog can only be a wish to close, and
 * `onClose` serves for it directly. The tailoring list goes through a `Set` because each change is
 * its own key: a repeated one would otherwise give two items the same key.
 */
export function CvViewerDialog({ job, file, onClose }: CvViewerDialogProps) {
  // In TanStack Query, `isLoadingError` means that the first load failed. A failed refresh, with a
  // record already there, doesn't replace the document with an error.
  const { data: record, isLoadingError } = useChatFileMeta(file.file_id);
  // Needed for the download and share buttons only; the document below is drawn from page images
  // or text.
  const content = useChatFileBlob(file.file_id, 'content');
  // Sharing is offered in the Android shell alone; elsewhere the buttons can only download.
  const { shell } = usePlatform().info;
  const title = roleFileTitle(file);

  // The order matters. A failed record comes first, so it hides the text of a Word file too.
  const body = () => {
    if (isLoadingError) return <FailureLine>Could not load the CV.</FailureLine>;
    // Stands before the check for the record, because a name such as "cv.docx" is enough to tell a
    // Word file while the record is still loading. One that only its `kind` gives away shows the
    // loading line until then.
    if (isWordFile(file, record?.kind)) return <WordText id={file.file_id} />;
    return record ? <Pages record={record} /> : <LoadingLine>Loading CV…</LoadingLine>;
  };

  return (
    <Dialog open onOpenChange={onClose}>
      <DialogPortal>
        <DialogPopup className={classes(look.text, styles.viewer)} aria-label={title}>
          <div className={styles.header}>
            <IconButton label="Back" onClick={onClose}>
              <ArrowLeft size={18} aria-hidden="true" />
            </IconButton>
            <div className={styles.title}>
              <h2>{title}</h2>
              <p className={look.subtle}>
                {dotted(
                  makerOf(file),
                  formatShortDate(file.created_at),
                  record?.pages ? plural(record.pages, 'page') : null,
                )}
              </p>
            </div>
            <DownloadShareButtons
              blob={content.data}
              url={content.url}
              name={file.name}
              contentType={record?.content_type}
              downloadLabel="Download CV"
              canShare={shell === 'android'}
            />
          </div>
          <div className={classes(look.stack, styles.body)}>
            {body()}
            {file.made_by === 'ostrel' && file.tailoring.length > 0 && (
              <Fold title="How it’s tailored" open>
                <ul className={styles.changes}>
                  {[...new Set(file.tailoring)].map((change) => (
                    <li key={change}>{change}</li>
                  ))}
                </ul>
              </Fold>
            )}
          </div>
          <div className={styles.footer}>
            <EditInChat job={job} />
          </div>
        </DialogPopup>
      </DialogPortal>
    </Dialog>
  );
}

/**
 * Draws only the hint while the text is loading, and also if the file turns out to have no text.
 */
function WordText({ id }: { id: string }) {
  const { data, isLoadingError } = useChatFileText(id);
  return (
    <>
      <p className={look.subtle}>Download it to see the layout</p>
      {isLoadingError && <FailureLine>Could not load the text.</FailureLine>}
      {data?.text && <p className={look.written}>{data.text}</p>}
    </>
  );
}

/**
 * Keeps the page within 1 and the page count by disabling the buttons at both ends. With 3 pages,
 * "Next page" works on 1 and 2 and is disabled on 3.
 */
function Pages({ record }: { record: ChatFile }) {
  // Pages count from 1. The state lives as long as the dialog, so a CV that is opened again starts
  // at its first page.
  const [page, setPage] = useState(1);
  // An unknown count is treated as a single page: the first image is shown, without the pager.
  const pages = record.pages ?? 1;
  return (
    <>
      <div className={styles.page}>
        <LazyPageImage fileId={record.id} page={page} version={record.updated_at} />
      </div>
      {pages > 1 && (
        <div className={styles.pager}>
          <IconButton label="Previous page" disabled={page === 1} onClick={() => setPage(page - 1)}>
            <ChevronLeft size={18} aria-hidden="true" />
          </IconButton>
          <span role="status" className={look.figure}>
            {page} / {pages}
          </span>
          <IconButton label="Next page" disabled={page >= pages} onClick={() => setPage(page + 1)}>
            <ChevronRight size={18} aria-hidden="true" />
          </IconButton>
        </div>
      )}
    </>
  );
}
