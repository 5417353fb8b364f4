/*
 * Checks that transcription returns its scripted sentence while a key is set, and is refused once
 * the key is gone.
 */
import { expect, test } from 'vitest';
import { readData } from '#/api/appData.ts';
import { transcribeAudio } from '#/ui/voice/client.ts';
import { connectToTestServer, signIn } from '../testBed.ts';
import { saveAiSettings } from '../testSaves.ts';

test('a transcription says that it is scripted, and needs a provider key', async () => {
  connectToTestServer();
  await signIn();
  const transcribe = () => transcribeAudio('me', new Blob(['sound'], { type: 'audio/webm' }));
  expect((await transcribe()).data.text).toMatch(/^Nothing was listened to/);

  // Removing this key must leave the interview setting as it was, which the status check below
  // confirms.
  await saveAiSettings({ remove_deepgram_api_key: true });
  await expect(transcribe()).rejects.toMatchObject({ status: 503 });
  expect(await readData('/api/v1/ai/journal/status')).toEqual({
    transcription_configured: false,
    interview_configured: true,
  });
});
