/*
 * Lets the user upload a CV for a role. A picked file is checked first and only sent if it is
 * usable. A refusal and a failed upload have separate messages, and the refusal hides the other
 * one along with its retry button.
 */
import { Upload } from 'lucide-react';
import { useState } from 'react';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import { RetryUpload } from '#/ui/files/RetryUpload.tsx';
import { useUploadCv } from '../client.ts';
import { FailureLine, SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { isUsableCv } from './application.ts';

/**
 * Only a hint for the file picker, which users can get round, so `pick` checks the file again.
 */
const accept =
  '.pdf,.doc,.docx,application/pdf,application/msword,application/vnd.openxmlformats-officedocument.wordprocessingml.document';

/**
 * `hasOwn` changes only the wording of the button; earlier uploads are not replaced here.
 */
export function CvUpload({ uuid, hasOwn }: { uuid: string; hasOwn: boolean }) {
  const upload = useUploadCv(uuid);
  const [refused, setRefused] = useState(false);
  const pick = (file: File) => {
    // Set at each pick, so a usable file also clears an earlier refusal. A PDF of 5 MB sets it and
    // nothing is sent.
    setRefused(!isUsableCv(file));
    if (isUsableCv(file)) upload.mutate(file);
  };
  return (
    <>
      <div className={look.row}>
        <PickFileButton
          variant="ghost"
          size="sm"
          accept={accept}
          inputLabel="Upload your CV"
          busy={upload}
          onPick={pick}
        >
          <Upload size={16} aria-hidden="true" />
          {hasOwn ? 'Upload another' : 'Upload your own'}
        </PickFileButton>
        <span className={look.subtle}>PDF or Word, up to 4 MB</span>
      </div>
      {refused ? (
        <FailureLine>Choose a PDF or Word file up to 4 MB.</FailureLine>
      ) : (
        <>
          <SaveFailureLine saving={upload}>Could not upload your CV. Try again.</SaveFailureLine>
          <RetryUpload saving={upload} />
        </>
      )}
    </>
  );
}
