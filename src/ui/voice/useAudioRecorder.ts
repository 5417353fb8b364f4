/*
 * Turns the callbacks of `startRecording` into React state for one screen. The ref holds the
 * current take, and the status follows it from requesting through recording to stopped, or to the
 * reason it failed. Ticks replace the whole status, so duration and level change together.
 */
import { useEffect, useRef, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { canRecord, type Recording, startRecording, type Take } from './recording.ts';

export type RecorderState =
  'unsupported' | 'idle' | 'requesting' | 'recording' | 'stopped' | 'denied';

const silent = (state: RecorderState) => ({ state, duration: 0, level: 0 });
const atRest = () => silent(canRecord() ? 'idle' : 'unsupported');

/**
 * The microphone of a screen, for one recording at a time. It stops when the screen closes, and
 * `onRecorded` still gets what was recorded so far.
 */
export function useAudioRecorder() {
  const { microphone } = usePlatform();
  const [status, setStatus] = useState(atRest);
  const take = useRef<Take>(undefined);
  // The ref is read at unmount, not at mount, so this reaches the latest take.
  useEffect(() => () => take.current?.stop(), []);

  const cancel = () => {
    take.current?.cancel();
    setStatus(atRest);
  };
  const start = (onRecorded: (recording: Recording) => void) => {
    // A cancelled take no longer calls its listener, so an earlier recording can't overwrite the
    // status of the new one.
    cancel();
    if (!canRecord()) return;
    setStatus(silent('requesting'));
    take.current = startRecording(microphone, {
      onTick: (duration, level) => setStatus({ state: 'recording', duration, level }),
      onFailed: (why) => setStatus(silent(why)),
      onRecorded: (recording) => {
        setStatus({ state: 'stopped', duration: recording.duration, level: 0 });
        onRecorded(recording);
      },
    });
  };
  const stop = () => take.current?.stop();

  const error = status.state === 'denied' ? microphone.deniedHelp : null;
  return { ...status, error, start, stop, cancel };
}
