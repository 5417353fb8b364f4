/*
 * Sends recordings for transcription and asks for the journal's status, naming the user in a
 * header of both requests.
 */
import { useQuery } from '@tanstack/react-query';
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { JournalStatus, Transcript } from './records.ts';

export function transcribeAudio(userId: string, audio: Blob, signal?: AbortSignal) {
  const data = new FormData();
  // The file name follows the recorded type: 'audio/mp4' is sent as voice.mp4, anything else, even
  // an empty type, as voice.webm.
  data.append('file', audio, audio.type.includes('mp4') ? 'voice.mp4' : 'voice.webm');
  return apiRequest<Answer<Transcript>>({
    url: '/api/v1/ai/audio/transcriptions',
    method: 'POST',
    headers: { 'x-user-id': userId },
    data,
    signal,
  });
}

/**
 * The query below passes its signal, so an abandoned query can cancel the request.
 */
const getJournalStatus = (userId: string, signal?: AbortSignal) =>
  apiRequest<Answer<JournalStatus>>({
    url: '/api/v1/ai/journal/status',
    method: 'GET',
    headers: { 'x-user-id': userId },
    signal,
  });

/** Administration invalidates this query when a provider's key changes. */
export const useJournalStatus = () =>
  useQuery(
    userQuery(
      (user) => ['journal-status', user],
      async ({ signal }, user) => (await getJournalStatus(user, signal)).data,
    ),
  );
