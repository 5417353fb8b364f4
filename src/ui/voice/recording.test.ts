/*
 * Runs `startRecording` with a fake `MediaRecorder`, a fake microphone and fake timers, so ten
 * minutes pass at once. `begin` starts a take and collects what the listener hears as strings.
 * Each case then plays its steps against that take, lets one more second pass, and compares the
 * strings. The first table also checks that the track was stopped exactly once and that no timer
 * is left.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MicrophoneError } from '#/platform/platform.ts';
import { startRecording } from './recording.ts';

/** Like the browser's recorder, it delivers its last chunk and the stop event a little later. */
class Recorder {
  static last: Recorder;
  /**
   * Read anew at each query, so a step can empty it after the take has begun. `beforeEach` fills
   * it again for the next case.
   */
  static formats: string[];
  static isTypeSupported = (type: string) => Recorder.formats.includes(type);
  state = 'inactive';
  ondataavailable?: (event: { data: Blob }) => void;
  onerror?: () => void;
  onstop?: () => void;
  start() {
    Recorder.last = this;
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
    // The state changes at once but the events wait for the fake clock, which leaves a gap for the
    // case that cancels while it stops.
    setTimeout(() => {
      this.ondataavailable?.({ data: new Blob(['words']) });
      this.onstop?.();
    });
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('MediaRecorder', Recorder);
  // The recording code tries its own list in order and has `audio/mp4` before ogg, so the cases
  // expect mp4 although ogg stands first here.
  Recorder.formats = ['audio/ogg;codecs=opus', 'audio/mp4'];
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function begin(failure?: Error) {
  const track = { stop: vi.fn() };
  // Being async, it delivers the stream only after `begin` has returned. A first step without a
  // wait therefore runs before permission is given.
  const open = async () => {
    if (failure) throw failure;
    return { getTracks: () => [track] } as unknown as MediaStream;
  };
  const outcomes: string[] = [];
  const take = startRecording(
    { deniedHelp: '', open },
    {
      onTick: () => {},
      onRecorded: ({ blob, duration }) =>
        outcomes.push(`${blob.size} bytes of ${blob.type}, ${Math.round(duration)} s`),
      onFailed: (why) => outcomes.push(why),
    },
  );
  return { take, track, outcomes };
}

type Step = (take: ReturnType<typeof startRecording>) => unknown;
/**
 * The async variant also lets pending promises run between the timers, which the opening of the
 * microphone needs.
 */
const wait = (seconds: number) => () => vi.advanceTimersByTimeAsync(seconds * 1000);

test.each<[string, Step[], string[]]>([
  ['is stopped', [wait(3), (take) => take.stop()], ['5 bytes of audio/mp4, 3 s']],
  ['runs for ten minutes', [wait(700)], ['5 bytes of audio/mp4, 600 s']],
  ['loses its microphone', [wait(3), () => Recorder.last.stop()], ['5 bytes of audio/mp4, 3 s']],
  ['is cancelled', [wait(3), (take) => take.cancel()], []],
  ['is cancelled before permission is given', [(take) => take.cancel()], []],
  ['is stopped before permission is given', [(take) => take.stop()], []],
  ['is cancelled while it stops', [wait(3), (take) => [take.stop(), take.cancel()]], []],
  ['breaks', [wait(3), () => Recorder.last.onerror?.()], ['denied']],
  ['finds no format', [() => Recorder.formats.splice(0)], ['unsupported']],
])('a recording that %s gives the microphone back', async (_, steps, expected) => {
  const { take, track, outcomes } = begin();
  for (const step of steps) await step(take);
  await wait(1)();
  expect(outcomes).toEqual(expected);
  expect(track.stop).toHaveBeenCalledOnce();
  expect(vi.getTimerCount()).toBe(0);
});

test.each([
  [new MicrophoneError('unavailable'), 'unsupported'],
  [new MicrophoneError('denied'), 'denied'],
  [new Error('In use'), 'denied'],
])('a microphone that fails with %s is %s', async (failure, why) => {
  const { outcomes } = begin(failure);
  await wait(1)();
  expect(outcomes).toEqual([why]);
});
