/*
 * Renders the phases of a voice input from the state it is given. While the microphone is
 * requested there is a waiting line without buttons; while recording, a clock and a level meter
 * with Stop and Cancel; after that, a waiting line with Cancel. Stopping and cancelling are left
 * to the callbacks.
 */
import type { KeyboardEvent } from 'react';
import { formatMinSec } from '#/ui/dates/clock.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import styles from './RecordingPanel.module.css';
import { longestRecording } from './recording.ts';
import type { VoiceInput } from './useVoiceInput.ts';
import shared from './voice.module.css';

type RecordingPanelProps = Pick<VoiceInput, 'state' | 'duration' | 'level' | 'stop' | 'cancel'>;

/** Shown from the request for the microphone until the transcript arrives. */
export function RecordingPanel({ state, duration, level, stop, cancel }: RecordingPanelProps) {
  // Key events bubble up from the focused button, so this works while the focus is inside the
  // panel; "Stop" takes it when recording starts.
  const cancelOnEscape = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // Escape must not also close something around it, or stop a reply.
    event.stopPropagation();
    cancel();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it handles the keys of the buttons inside.
    <div
      className={classes(shared.row, styles.panel)}
      aria-live="polite"
      onKeyDown={cancelOnEscape}
    >
      {state === 'recording' ? (
        <Running duration={duration} level={level} />
      ) : (
        <LoadingLine className={styles.waiting}>
          {state === 'requesting' ? 'Allow microphone access to record' : 'Transcribing…'}
        </LoadingLine>
      )}
      <div className={shared.actions}>
        {state === 'recording' && (
          <Button size="sm" autoFocus onClick={stop}>
            Stop
          </Button>
        )}
        {state !== 'requesting' && (
          <Button size="sm" variant="ghost" onClick={cancel}>
            Cancel
          </Button>
        )}
      </div>
    </div>
  );
}

const bars = [0, 1, 2, 3, 4, 5, 6, 7];

/**
 * `duration` is in seconds, like `longestRecording`: the warning appears once 30 or fewer are
 * left.
 */
function Running({ duration, level }: Pick<VoiceInput, 'duration' | 'level'>) {
  // Each bar needs a little more sound than the one before. At level 0.3, bar 0 gets 0.9 and bar 7
  // gets 0.9 - 0.56 = 0.34. In silence all stay at 0.15, so the meter remains visible, and 1 is
  // the full height.
  const heightOf = (bar: number) => Math.max(0.15, Math.min(1, level * 3 - bar * 0.08));
  return (
    <div className={styles.running}>
      <span className={styles.dot} />
      <span>Recording</span>
      {/* If the clock were announced every second, the recording would pick it up. */}
      <span role="timer" aria-live="off" className={styles.clock}>
        {formatMinSec(duration)}
      </span>
      <span className={styles.level} aria-hidden="true">
        {bars.map((bar) => (
          <span key={bar} style={{ transform: `scaleY(${heightOf(bar)})` }} />
        ))}
      </span>
      {duration >= longestRecording - 30 && <span className={styles.warning}>30 seconds left</span>}
    </div>
  );
}
