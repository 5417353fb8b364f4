import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { holdVoiceBusy } from '#/platform/voiceBusy.ts';
import { transcribeAudio } from './client.ts';
import type { Recording } from './recording.ts';
import { type RecorderState, useAudioRecorder } from './useAudioRecorder.ts';

export type VoiceInput = ReturnType<typeof useVoiceInput>;
export type VoiceState = Exclude<RecorderState, 'stopped'> | Transcription['state'];

export interface RecordedAudio extends Recording {
  /** Whether the user wants it stored beside the text. */
  keep: boolean;
}

interface Transcription {
  state: 'idle' | 'transcribing' | 'ready' | 'failed';
  error?: string;
}

/**
 * Speaking in place of typing: records, has the server write it down, and gives `onText` the words.
 * With `keep` the recording stays beside them, as `audio`.
 */
export function useVoiceInput(onText: (text: string) => void, { keep = true } = {}) {
  const user = useCurrentUser();
  const recorder = useAudioRecorder();
  const [transcription, setTranscription] = useState<Transcription>({ state: 'idle' });
  const [audio, setAudio] = useState<RecordedAudio | null>(null);
  const request = useRef<AbortController>(undefined);
  const latest = useRef(onText);
  useLayoutEffect(() => {
    latest.current = onText;
  });
  useEffect(() => () => request.current?.abort(), []);

  const state: VoiceState =
    recorder.state === 'idle' || recorder.state === 'stopped'
      ? transcription.state
      : recorder.state;
  const isActive = state === 'requesting' || state === 'recording' || state === 'transcribing';
  useEffect(() => (isActive ? holdVoiceBusy() : undefined), [isActive]);
  useAskBeforeLeaving(state === 'recording' || state === 'transcribing');

  const transcribe = async (blob: Blob) => {
    request.current?.abort();
    request.current = new AbortController();
    const { signal } = request.current;
    setTranscription({ state: 'transcribing' });
    try {
      const { text } = (await transcribeAudio(user?.id ?? '', blob, signal)).data;
      if (signal.aborted) return;
      setTranscription({ state: 'ready', ...(!text.trim() && { error: 'No speech detected' }) });
      if (!keep) setAudio(null);
      latest.current(text);
    } catch (failure) {
      if (signal.aborted) return;
      const error = errorText(failure, 'Deepgram could not transcribe this recording');
      setTranscription({ state: 'failed', error });
    }
  };
  const reset = () => {
    request.current?.abort();
    recorder.cancel();
    setAudio(null);
    setTranscription({ state: 'idle' });
  };
  const start = () => {
    reset();
    recorder.start((recording) => {
      setAudio({ ...recording, keep });
      transcribe(recording.blob);
    });
  };
  const typeInstead = () => {
    if (!keep) return reset();
    request.current?.abort();
    setTranscription({ state: 'ready' });
  };

  return {
    state,
    /** The microphone is asked for or on, or the words are awaited. */
    isActive,
    duration: recorder.duration,
    level: recorder.level,
    audio,
    error: recorder.error ?? transcription.error ?? null,
    start,
    stop: recorder.stop,
    cancel: () => (state === 'transcribing' ? typeInstead() : reset()),
    retry: () => {
      if (audio) transcribe(audio.blob);
    },
    typeInstead,
    reset,
    setKeep: (keep: boolean) => setAudio((audio) => audio && { ...audio, keep }),
  };
}

function useAskBeforeLeaving(asks: boolean): void {
  useEffect(() => {
    if (!asks) return;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    addEventListener('beforeunload', ask);
    return () => removeEventListener('beforeunload', ask);
  }, [asks]);
}
