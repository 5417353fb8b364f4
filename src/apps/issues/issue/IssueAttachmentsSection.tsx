/*
 * Lists an issue's attachments and uploads new ones, picked in the file chooser or dropped on the
 * section. Both ways end in `upload`, which checks the sizes and hands the accepted files to one
 * mutation. The state of that mutation then drives the button's text, the failure message and the
 * retry.
 */
import { Upload } from 'lucide-react';
import { useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { FileInput } from '#/ui/files/FileInput.tsx';
import { RetryUpload } from '#/ui/files/RetryUpload.tsx';
import { useFileDrop } from '#/ui/files/useFileDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { CollapsibleSection } from '../Folded.tsx';
import look from '../issues.module.css';
import { type Issue, largestAttachment } from '../records.ts';
import { AttachmentCard } from './AttachmentCard.tsx';
import styles from './attachments.module.css';
import { namesOf, useAttachments, useUploadAttachments } from './client.ts';

export function IssueAttachmentsSection({ issue }: { issue: Issue }) {
  const read = useAttachments(issue);
  const uploading = useUploadAttachments(issue);
  const [tooLarge, setTooLarge] = useState<File>();
  // Goes through the files in their order and stops at the first that is too large. Of files of 1,
  // 20 and 1 MiB only the first is sent, and the second is named in the notice. A file of exactly
  // `largestAttachment` bytes is still accepted.
  const upload = (files: File[]) => {
    const large = files.findIndex(({ size }) => size > largestAttachment);
    // When all files fit, the index is -1 and `files[-1]` is undefined, which clears the notice of
    // an earlier try.
    setTooLarge(files[large]);
    // Those before it are sent.
    const sent = large < 0 ? files : files.slice(0, large);
    // Nothing is left to send when the very first file is too large.
    if (sent.length > 0) uploading.mutate(sent);
  };
  const { isOver, handlers } = useFileDrop(upload);
  // Lets the visible button open the chooser of the file input beside it.
  const chooser = useRef<HTMLInputElement>(null);
  // False while the attachments load, so the section doesn't count as empty before the answer is
  // there. A notice, a failure or a running upload also keeps it from counting as empty, as each
  // has something to show.
  const isEmpty = read.data?.length === 0;
  return (
    <CollapsibleSection
      label="Attachments"
      empty={isEmpty && !tooLarge && !uploading.error && !uploading.isPending}
    >
      <section
        className={classes(look.stack, isOver && styles.over)}
        aria-label="Attachments"
        {...handlers}
      >
        <div className={look.head}>
          <h2 className={look.heading}>Attachments</h2>
          <Button
            variant="ghost"
            size="sm"
            busy={uploading}
            onClick={() => chooser.current?.click()}
          >
            <Upload size={14} aria-hidden="true" />
            {uploading.isPending ? 'Uploading…' : 'Upload'}
          </Button>
          <FileInput ref={chooser} aria-label="Upload attachments" multiple onPick={upload} />
        </div>
        {tooLarge && <Notice tone="error">{tooLarge.name} is larger than 16 MiB.</Notice>}
        <SaveFailure saving={uploading}>
          {`Could not upload ${namesOf(uploading.variables ?? [])}.`}
        </SaveFailure>
        <RetryUpload saving={uploading} />
        <Loaded
          read={read}
          loading="Loading attachments…"
          failed={errorText(read.error, 'Could not load attachments.')}
        >
          {(attachments) =>
            attachments.length === 0 ? (
              <p className={look.muted}>No attachments yet.</p>
            ) : (
              <ul className={classes(look.list, styles.grid)}>
                {attachments.map((attachment) => (
                  <AttachmentCard key={attachment.id} attachment={attachment} />
                ))}
              </ul>
            )
          }
        </Loaded>
      </section>
    </CollapsibleSection>
  );
}
