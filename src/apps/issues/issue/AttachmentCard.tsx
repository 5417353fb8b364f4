/*
 * Shows an attachment of an issue with a preview, its size and a way to remove it. The card loads
 * the file once as a blob with a URL and hands both to either an image preview or a file tile.
 * Images open larger in a dialog, and other files are saved by a press. Where the platform has its
 * own `fileSave`, the tile uses that in place of the browser's download.
 */
import { FileText } from 'lucide-react';
import { type MouseEvent, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { isUnsaved } from '#/platform/randomId.ts';
import { Dialog, DialogContent, DialogTrigger } from '#/ui/dialogs/Dialog.tsx';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DownloadShareButtons } from '#/ui/files/DownloadShareButtons.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import look from '../issues.module.css';
import type { IssueAttachment } from '../records.ts';
import styles from './attachments.module.css';
import { useIssueAttachmentBlob, useRemoveFromIssue } from './client.ts';

export const isImage = ({ media_type }: IssueAttachment) => media_type.startsWith('image/');

export function AttachmentCard({ attachment }: { attachment: IssueAttachment }) {
  // The size is shown in units of 1024 bytes with one decimal: 1536 becomes 1.5 KB, and 20 becomes
  // 0.0 KB.
  const { id, issue_id, name, byte_size } = attachment;
  // The blob is checked before the error below, so a file that is already there stays visible even
  // if a later load fails.
  const { data: blob, url, isError, refetch } = useIssueAttachmentBlob(attachment);
  const [isAsking, setIsAsking] = useState(false);
  // The question closes through the callback given to `mutate` or when the user dismisses it, not
  // at the press, which leaves it a place to tell of a failure.
  const removing = useRemoveFromIssue(issue_id, 'attachments', id);
  // Both components take the same props, so the choice is made once, by media type.
  const Preview = isImage(attachment) ? ImagePreview : FileTile;
  // `inert` keeps presses and focus off a card whose id counts as unsaved, so its removal can't be
  // asked for yet.
  return (
    <li className={styles.card} inert={isUnsaved(id)}>
      {blob && url ? (
        <Preview attachment={attachment} blob={blob} url={url} />
      ) : isError ? (
        <Failure action={{ label: 'Retry', run: refetch }}>Could not load {name}.</Failure>
      ) : (
        <LoadingLine className={styles.preview}>Loading file…</LoadingLine>
      )}
      <strong className={styles.name}>{name}</strong>
      <div className={classes(look.line, styles.foot)}>
        <span className={classes(look.small, look.fills)}>{(byte_size / 1024).toFixed(1)} KB</span>
        <FormDialog
          open={isAsking}
          danger
          title="Remove attachment"
          description={`Remove “${name}”?`}
          submitLabel="Remove attachment"
          saving={removing}
          failed="Could not remove this file."
          onSubmit={() => removing.mutate(undefined, () => setIsAsking(false))}
          onClose={() => setIsAsking(false)}
          trigger={
            <Button
              variant="ghost"
              size="sm"
              className={look.bare}
              aria-label={`Remove ${name}`}
              onClick={() => setIsAsking(true)}
            >
              Remove
            </Button>
          }
        />
      </div>
    </li>
  );
}

interface PreviewProps {
  attachment: IssueAttachment;
  blob: Blob;
  url: string;
}

/**
 * The small and the large image use the same URL, so the viewer needs no load of its own. The blob
 * is for the share buttons.
 */
function ImagePreview({ attachment: { name, media_type }, blob, url }: PreviewProps) {
  const [open, setOpen] = useState(false);
  return (
    <Dialog open={open} onOpenChange={setOpen}>
      <DialogTrigger>
        <button type="button" className={styles.preview} aria-label={`View ${name}`}>
          <img src={url} alt={name} />
        </button>
      </DialogTrigger>
      <DialogContent title={name} className={styles.viewer}>
        <img className={styles.large} src={url} alt={name} />
        <div className={styles.saving}>
          <DownloadShareButtons blob={blob} url={url} name={name} contentType={media_type} />
        </div>
      </DialogContent>
    </Dialog>
  );
}

/**
 * The tile is labelled with what follows the last dot: `report.pdf` gives PDF. Without a dot
 * `lastIndexOf` returns -1, the slice starts at 0 and the whole name is shown.
 */
function FileTile({ attachment: { name, media_type }, blob, url }: PreviewProps) {
  const { fileSave } = usePlatform();
  const [hasFailed, setHasFailed] = useState(false);
  // The phone's web view can't download files, so the phone shell has to do it.
  const saveThroughShell = (event: MouseEvent) => {
    // Without a shell the link's own `download` does the work.
    if (!fileSave) return;
    // Has to come before the asynchronous save, as the browser follows the link as soon as the
    // handler returns.
    event.preventDefault();
    // Takes away the notice of an earlier try while the new one runs.
    setHasFailed(false);
    // `AbortError` is the usual name for an action the user cancelled, so it isn't told as a
    // failure. A rejection without an error object is.
    fileSave
      .save(new File([blob], name, { type: media_type }))
      .catch((error) => setHasFailed(error?.name !== 'AbortError'));
  };
  return (
    <>
      <a
        className={styles.preview}
        href={url}
        download={name}
        title={`Save ${name}`}
        onClick={saveThroughShell}
      >
        <FileText size={24} strokeWidth={1.5} aria-hidden="true" />
        {name.slice(name.lastIndexOf('.') + 1).toUpperCase()}
      </a>
      {hasFailed && <Notice tone="error">Could not save this file. Try again.</Notice>}
    </>
  );
}
