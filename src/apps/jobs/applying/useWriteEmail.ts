/*
 * Opens an email for an application with the newest CV and tracks how that goes. `useWriteEmail`
 * holds the state for the button and the failure line, and `writeEmail` does the work: it gets the
 * CV, then uses the shell's composer or else a mail link.
 */
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import { saveFile } from '#/platform/saveFile.ts';
import { getChatFileContent } from '#/ui/files/client.ts';
import { type JobRole, latestFile } from '../records.ts';
import { applicationMailtoLink } from './application.ts';

export function useWriteEmail(job: JobRole) {
  const platform = usePlatform();
  const [state, setState] = useState<'idle' | 'opening' | 'failed'>('idle');
  const write = () => {
    // Also clears an earlier failure, so its message disappears during the new try.
    setState('opening');
    writeEmail(platform, job).then(
      () => setState('idle'),
      () => setState('failed'),
    );
  };
  return { write, opening: state === 'opening', failed: state === 'failed' };
}

/** Mail links can't have attachments: without the shell's composer, the CV is saved for attaching by hand. */
async function writeEmail(platform: Platform, { application, files }: JobRole): Promise<void> {
  if (!application) return;
  const cv = latestFile(files);
  // A CV that still carries its local file needs no download.
  const content = cv && (cv.file ?? (await getChatFileContent(cv.file_id)));
  const attachment = cv && content ? new File([content], cv.name, { type: content.type }) : null;
  if (platform.fileShare?.composeEmail) {
    return platform.fileShare.composeEmail({
      to: application.email_address ?? '',
      subject: application.email_subject ?? '',
      body: application.materials_md ?? '',
      attachment,
    });
  }
  // Awaited before the mail program opens: if saving fails, the rejection reaches `write` as a
  // failure and no email opens without its CV.
  if (attachment) await saveFile(platform, attachment);
  platform.navigation.openExternal(applicationMailtoLink(application));
}
