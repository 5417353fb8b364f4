import { type Microphone, MicrophoneError } from '#/platform/platform.ts';

export interface Recording {
  blob: Blob;
  mimeType: string;
  /** In seconds, with fractions. */
  duration: number;
}

export interface RecordingListener {
  /** Called at the start, then ten times a second. The level ranges from 0 to 1. */
  onTick(duration: number, level: number): void;
  onRecorded(recording: Recording): void;
  onFailed(why: 'unsupported' | 'denied'): void;
}

export interface Take {
  /** Ends the recording. The listener gets what was recorded so far, if the microphone was on. */
  stop(): void;
  /** Discards the recording; the listener isn't called again. */
  cancel(): void;
}

export const longestRecording = 600;

const recorderMimeTypes = [
  'audio/webm;codecs=opus',
  'audio/webm',
  'audio/mp4',
  'audio/ogg;codecs=opus',
];

export const canRecord = () => typeof MediaRecorder !== 'undefined';

/** Records once, and always releases the microphone at the end. */
export function startRecording(microphone: Microphone, listener: RecordingListener): Take {
  let isOver = false;
  let recorder: MediaRecorder | undefined;
  const held: (() => void)[] = [];

  const stop = () => {
    if (recorder && recorder.state !== 'inactive') recorder.stop();
    for (const release of held.splice(0)) release();
  };
  const end = (tell?: () => void) => {
    const wasOver = isOver;
    isOver = true;
    stop();
    if (!wasOver) tell?.();
  };
  const fail = (why: 'unsupported' | 'denied') => end(() => listener.onFailed(why));

  const record = (stream: MediaStream) => {
    held.push(...stream.getTracks().map((track) => () => track.stop()));
    // The user may have left while being asked for permission.
    if (isOver) return stop();
    const mimeType = recorderMimeTypes.find((type) => MediaRecorder.isTypeSupported(type));
    if (!mimeType) return fail('unsupported');

    const meter = levelMeter(stream);
    held.push(meter.close);
    const slices: Blob[] = [];
    const startedAt = performance.now();
    const elapsed = () => (performance.now() - startedAt) / 1000;

    recorder = new MediaRecorder(stream, { mimeType });
    recorder.ondataavailable = ({ data }) => data.size > 0 && slices.push(data);
    recorder.onerror = () => fail('denied');
    recorder.onstop = () => {
      const blob = new Blob(slices, { type: mimeType });
      end(() => listener.onRecorded({ blob, mimeType, duration: elapsed() }));
    };
    recorder.start(1000);

    const clock = setInterval(() => {
      listener.onTick(elapsed(), meter.level());
      if (elapsed() >= longestRecording) stop();
    }, 100);
    held.push(() => clearInterval(clock));
    listener.onTick(0, 0);
  };

  microphone
    .open()
    .then(record)
    .catch((failure) => {
      const isMissing = failure instanceof MicrophoneError && failure.reason === 'unavailable';
      fail(isMissing ? 'unsupported' : 'denied');
    });

  return { stop: () => (recorder ? stop() : end()), cancel: () => end() };
}

/** Measures the volume. A device that can't do so still records. */
function levelMeter(stream: MediaStream) {
  const context = typeof AudioContext === 'undefined' ? undefined : new AudioContext();
  const close = () => void context?.close().catch(() => {});
  const bins = new Uint8Array(128);
  let analyser: AnalyserNode | undefined;
  try {
    analyser = context?.createAnalyser();
    if (analyser) {
      analyser.fftSize = bins.length * 2;
      context?.createMediaStreamSource(stream).connect(analyser);
    }
  } catch {
    analyser = undefined;
  }
  const level = () => {
    analyser?.getByteFrequencyData(bins);
    return bins.reduce((sum, bin) => sum + bin, 0) / bins.length / 255;
  };
  return { level, close };
}
