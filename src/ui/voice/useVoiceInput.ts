import { useEffect, useEffectEvent, useState } from 'react';
import { errorText, isHopeless } from '#/api/ApiError.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { holdVoiceBusy } from '#/platform/voiceBusy.ts';
import { transcribeAudio } from './client.ts';
import { type TextBeside, useRecordedAudio } from './recordedAudio.ts';
import { type RecorderState, useAudioRecorder } from './useAudioRecorder.ts';

export type VoiceInput = ReturnType<typeof useVoiceInput>;
export type VoiceState = Exclude<RecorderState, 'stopped'> | 'transcribing' | 'ready' | 'failed';

/**
 * Speaking instead of typing: records, has the server transcribe it, and passes the text to `onText`.
 * If the text it belongs to is kept on the device, the recording stays available as `audio` until
 * `reset`. A user who leaves before the transcript arrives finds it later.
 */
export function useVoiceInput(onText: (text: string) => void, beside?: TextBeside) {
  const user = useCurrentUser();
  const recorder = useAudioRecorder();
  const [audio, setAudio] = useRecordedAudio(beside);
  const [problem, setProblem] = useState<{ text: string; isFinal?: boolean }>();
  const awaitsWords = audio?.awaitsWords ?? false;
  const isTranscribing = awaitsWords && problem === undefined;

  // Called when the transcript arrives: the user may have typed meanwhile.
  const receive = useEffectEvent((text: string) => {
    endTranscription();
    if (!text.trim()) setProblem({ text: 'No speech detected' });
    onText(text);
  });
  const transcribe = useEffectEvent(async (signal: AbortSignal) => {
    if (!audio) return;
    try {
      const { text } = (await transcribeAudio(user?.id ?? '', audio.blob, signal)).data;
      if (!signal.aborted) receive(text);
    } catch (failure) {
      if (signal.aborted) return;
      const text = errorText(failure, 'Deepgram could not transcribe this recording');
      setProblem({ text, isFinal: isHopeless(failure) });
    }
  });
  useEffect(() => {
    if (!isTranscribing) return;
    const request = new AbortController();
    transcribe(request.signal);
    return () => request.abort();
  }, [isTranscribing]);

  const endTranscription = () => {
    setProblem(undefined);
    setAudio((recorded) => (recorded && beside ? { ...recorded, awaitsWords: false } : null));
  };
  const reset = () => {
    recorder.cancel();
    setProblem(undefined);
    setAudio(() => null);
  };
  const start = () => {
    reset();
    recorder.start((recording) =>
      setAudio(() => ({ ...recording, keep: true, awaitsWords: true })),
    );
  };

  const state = stateOf();
  function stateOf(): VoiceState {
    if (recorder.state !== 'idle' && recorder.state !== 'stopped') return recorder.state;
    if (awaitsWords) return isTranscribing ? 'transcribing' : 'failed';
    return audio ? 'ready' : 'idle';
  }
  const isActive = state === 'requesting' || state === 'recording' || state === 'transcribing';
  useEffect(() => (isActive ? holdVoiceBusy() : undefined), [isActive]);
  useAskBeforeLeaving(state === 'recording' || state === 'transcribing');

  return {
    state,
    /** Whether the microphone is requested or on, or the transcript is pending. */
    isActive,
    duration: recorder.duration,
    level: recorder.level,
    audio,
    error: recorder.error ?? problem?.text ?? null,
    start,
    stop: recorder.stop,
    cancel: () => (state === 'transcribing' ? endTranscription() : reset()),
    /** Undefined if that can only fail. */
    retry: problem?.isFinal ? undefined : () => setProblem(undefined),
    typeInstead: endTranscription,
    reset,
    /** Keeps the recording of a text that has failed to save, for the text is about to change. */
    takeBack: () => setAudio((recorded) => recorded),
    setKeep: (keep: boolean) => setAudio((recorded) => recorded && { ...recorded, keep }),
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
