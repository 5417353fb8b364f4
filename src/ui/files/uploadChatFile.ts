import * as z from 'zod/mini';
import { ApiError, hopeless } from '#/api/ApiError.ts';
import { idsIn } from '#/api/recognition.ts';
import { apiUrl } from '#/api/serverBase.ts';
import { sendWithToken } from '#/api/tokenRenewal.ts';
import { rememberUser } from '#/api/tokens.ts';
import { chatFileSchema } from './chatFileSchema.ts';
import { listChatFiles } from './client.ts';
import type { ChatFile } from './records.ts';

type OnProgress = (percent: number) => void;

const uploads = '/api/v1/ai/chat/files';

/** For a file that may have arrived without an answer: the ids of those of the same name before. */
const idsBefore = new WeakMap<File, Promise<string[] | undefined>>();

/** Uploads a file for the assistant. One that is sent again may be there. */
export async function uploadChatFile(
  picked: File,
  onProgress?: OnProgress,
  signal?: AbortSignal,
): Promise<ChatFile> {
  if (signal?.aborted) throw cancelled();
  const isSameUser = rememberUser();
  const address = apiUrl(uploads);
  // The file must never be sent as another user or to another server.
  const isStillWanted = () => isSameUser() && apiUrl(uploads) === address;
  // Asked before it is sent, but not waited for: only another try needs it.
  const listed = listChatFiles(picked.name).then(
    ({ data }) => data.files,
    () => undefined,
  );
  const file = await readFileIntoMemory(picked);
  const known = await idsBefore.get(picked);
  const isArrived = ({ id, name, size_bytes }: ChatFile) =>
    known?.includes(id) === false && name === picked.name && size_bytes === picked.size;
  const arrived = known && (await listed)?.find(isArrived);
  if (!isStillWanted()) throw cancelled();
  if (arrived) return arrived;

  if (!known)
    idsBefore.set(
      picked,
      listed.then((files) => files && idsIn(files)),
    );
  const send = (token: string | null) => postChatFile(file, token, onProgress, signal);
  const uploaded = uploadedFile(await sendWithToken(send, isStillWanted));
  idsBefore.delete(picked);
  return uploaded;
}

export class UnreadableFileError extends Error {
  override name = 'UnreadableFileError';
  override message = 'The file could not be read';
  override cause = hopeless;
}

/** On a phone, a file may be in the cloud or change during the upload, which would then break off. */
export async function readFileIntoMemory(file: File): Promise<File> {
  const { name, type, lastModified } = file;
  try {
    return new File([await file.arrayBuffer()], name, { type, lastModified });
  } catch {
    throw new UnreadableFileError();
  }
}

/** One attempt. It doesn't use `apiRequest`, because `fetch` reports no upload progress. */
function postChatFile(
  file: File,
  token: string | null,
  onProgress: OnProgress | undefined,
  signal: AbortSignal | undefined,
): Promise<XMLHttpRequest> {
  if (signal?.aborted) return Promise.reject(cancelled());
  const request = new XMLHttpRequest();
  const abort = () => request.abort();
  const form = new FormData();
  form.append('file', file, file.name);

  return new Promise<XMLHttpRequest>((resolve, reject) => {
    request.open('POST', apiUrl(uploads));
    request.responseType = 'json';
    if (token) request.setRequestHeader('Authorization', `Bearer ${token}`);
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress?.((loaded / total) * 100);
    };
    request.onload = () => resolve(request);
    request.onerror = () => reject(new ApiError('Upload failed', 0, 'Not uploaded. Try again.'));
    request.onabort = () => reject(cancelled());
    signal?.addEventListener('abort', abort);
    request.send(form);
  }).finally(() => signal?.removeEventListener('abort', abort));
}

const answerSchema = z.object({ data: chatFileSchema });
const refusalSchema = z.partial(z.object({ message: z.string(), detail: z.unknown() }));

function uploadedFile({ status, statusText, response }: XMLHttpRequest): ChatFile {
  if (status < 200 || status > 299) {
    const { message, detail = null } = refusalSchema.safeParse(response).data ?? {};
    const text = typeof detail === 'string' ? detail : null;
    throw new ApiError(message || `API Error: ${status} ${statusText}`, status, text, detail);
  }
  const answer = answerSchema.safeParse(response);
  if (!answer.success) throw new ApiError('Invalid upload response', status, null);
  return answer.data.data;
}

const cancelled = () => new DOMException('Upload cancelled', 'AbortError');
