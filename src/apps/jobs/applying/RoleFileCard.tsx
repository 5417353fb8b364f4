/*
 * Draws a CV as a card with a thumbnail, a line of facts and download buttons. Its title and maker
 * come from the role's file, while page count, kind and preview come from the file's record, which
 * loads separately, so the card is usable before that arrives. Opening is left to the caller
 * through `onOpen`.
 */
import { FileText } from 'lucide-react';
import { isUnsaved } from '#/platform/randomId.ts';
import { useChatFileBlob, useChatFileMeta } from '#/ui/files/client.ts';
import { DownloadShareButtons } from '#/ui/files/DownloadShareButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Picture } from '#/ui/kit/Picture.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { FailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { RoleFile } from '../records.ts';
import { formatShortDate } from '../texts.ts';
import { isWordFile, makerOf, roleFileTitle } from './application.ts';
import styles from './RoleFileCard.module.css';

interface RoleFileCardProps {
  file: RoleFile;
  /** Whether it will be sent with the application. */
  sending?: boolean;
  /** Whether it was sent with an application. */
  sent?: boolean;
  /**
   * Called for a press on the thumbnail or the text; the download buttons lie outside that button.
   */
  onOpen: () => void;
}

/**
 * `sending` and `sent` change only the line of facts, and only for the user's own uploads: the
 * first adds "Sending", the second the date. The card is inert while its uuid counts as unsaved,
 * so it can't be pressed or focused before the upload is done.
 */
export function RoleFileCard({ file, sending = false, sent = false, onOpen }: RoleFileCardProps) {
  const record = useChatFileMeta(file.file_id).data;
  const content = useChatFileBlob(file.file_id, 'content');
  // The comparison turns a record that hasn't loaded into false, so a preview is requested only
  // once the record says that there is one. Until then the icon stands in.
  const preview = useChatFileBlob(file.file_id, 'preview', record?.has_preview === true);
  const title = roleFileTitle(file);
  const isOwn = file.made_by === 'you';
  return (
    <div className={styles.card} inert={isUnsaved(file.uuid)}>
      <button
        type="button"
        className={classes(look.pressable, styles.open)}
        aria-label={`Open ${title}`}
        onClick={onOpen}
      >
        <Picture
          className={styles.thumbnail}
          src={preview.url}
          alt=""
          fallback={<FileText size={20} />}
        />
        <span className={look.tight}>
          <b>{title}</b>
          <span className={look.subtle}>
            {dotted(
              isOwn && sending && 'Sending',
              makerOf(file),
              isOwn && sent && formatShortDate(file.created_at),
              !isOwn && record?.pages ? plural(record.pages, 'page') : null,
              isWordFile(file, record?.kind) ? 'Word' : 'PDF',
            )}
          </span>
        </span>
      </button>
      <DownloadShareButtons
        blob={content.data}
        url={content.url}
        name={file.name}
        contentType={record?.content_type}
        downloadLabel={`Download ${title}`}
      />
      {content.isError && <FailureLine>Could not load file.</FailureLine>}
    </div>
  );
}
