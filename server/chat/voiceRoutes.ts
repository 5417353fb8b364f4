/*
 * Reports which speech features have a key, and answers uploads of audio with a fixed sentence.
 * Both routes read the settings on each request, so a key that is added or removed counts at once.
 */
import type { JournalStatus, Transcript } from '#/ui/voice/records.ts';
import { settingsOf } from '../admin/providers.ts';
import { Refusal, type Routes } from '../family.ts';
import { readUpload } from '../requests.ts';

/** Speech for Chat and Journal. It depends on the keys in Administration, but calls no provider. */
export const voiceRoutes: Routes = (api, services) => {
  api.get('/journal/status', (c) => {
    const settings = settingsOf(services);
    const data: JournalStatus = {
      transcription_configured: settings.deepgram_configured,
      interview_configured: settings.deepseek_configured,
    };
    return c.json({ data });
  });
  api.post('/audio/transcriptions', async (c) => {
    const audio = await readUpload(c);
    if (!settingsOf(services).deepgram_configured) {
      throw new Refusal(503, 'Deepgram is not set up on this server.');
    }
    // An empty recording gives an empty text, not an error, so the client has nothing to insert.
    const data: Transcript = { text: audio.size > 0 ? nothingHeard : '' };
    return c.json({ data });
  });
};

const nothingHeard =
  'Nothing was listened to: this server cannot transcribe, so a script wrote this sentence.';
