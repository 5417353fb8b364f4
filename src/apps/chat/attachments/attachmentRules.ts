import { ApiError, errorText } from '#/api/ApiError.ts';
import { type ChatFile, fileSizeText } from '#/ui/files/records.ts';
import { UnreadableFileError } from '#/ui/files/uploadChatFile.ts';

export const maxAttachmentsPerMessage = 10;
export const maxAttachmentBytes = 20 * 1024 * 1024;

export const documentFileTypes =
  '.pdf,.docx,.txt,.md,.markdown,application/pdf,application/vnd.openxmlformats-officedocument.wordprocessingml.document,text/plain,text/markdown';
export const attachmentFileTypes = `${documentFileTypes},image/*,.heic,.heif`;

export const tooManyFiles = '10 files a message is the limit';
const unknownKind = 'Ostrel cannot read this kind of file';

/** Why a picked file can't be uploaded. */
export function attachmentRefusal({ name, size }: Pick<File, 'name' | 'size'>): string | null {
  if (size > maxAttachmentBytes) return `${fileSizeText(size)}, the limit is 20 MB`;
  if (/\.(pages|key|numbers)$/i.test(name)) return 'Export it as PDF first';
  return /\.(pdf|docx|txt|md|markdown|jpe?g|png|webp|hei[cf])$/i.test(name) ? null : unknownKind;
}

/** A rejected file would fail again; any other failure is worth a retry. */
export function attachmentUploadOutcome(
  failure: unknown,
): { status: 'failed' } | { status: 'rejected'; reason: string } {
  if (failure instanceof UnreadableFileError) {
    return { status: 'rejected', reason: 'Could not open this file. Save it to your device first' };
  }
  const isRefused = failure instanceof ApiError && [413, 415].includes(failure.status);
  if (!isRefused) return { status: 'failed' };
  return { status: 'rejected', reason: errorText(failure, unknownKind) };
}

/** A picture that tells the assistant nothing: it has neither text nor a note. */
export const needsNote = (file: ChatFile) =>
  file.kind === 'image' && file.text_state === 'none' && !file.note;
