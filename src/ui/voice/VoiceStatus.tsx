/*
 * Picks what to show for a voice input: the panel while it is active, a notice for an error, the
 * finished recording, or a hint if the browser can't record. The parts are independent, so an
 * error can stand above the recording it concerns. Every action comes from the `voice` object.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { RecordedAudioChip } from './RecordedAudioChip.tsx';
import { RecordingPanel } from './RecordingPanel.tsx';
import type { VoiceInput } from './useVoiceInput.ts';
import styles from './voice.module.css';

interface VoiceStatusProps {
  voice: VoiceInput;
  /** Lets the user play and keep the finished recording. */
  showAudio?: boolean;
}

/** The state of a voice input, shown below its text box; nothing while idle. */
export function VoiceStatus({ voice, showAudio = true }: VoiceStatusProps) {
  return (
    <>
      {voice.isActive && <RecordingPanel {...voice} />}
      {voice.error && <VoiceFailure voice={voice} />}
      {showAudio && voice.audio && (
        <RecordedAudioChip audio={voice.audio} onKeep={voice.setKeep} onRemove={voice.reset} />
      )}
      {voice.state === 'unsupported' && (
        <p role="status" className={styles.hint}>
          Voice notes need a browser with microphone recording.
        </p>
      )}
    </>
  );
}

function VoiceFailure({ voice }: { voice: VoiceInput }) {
  const { state, error, retry, typeInstead, reset } = voice;
  // Maps button labels to actions, in the order shown. After a failure, "Retry" appears just when
  // there is a `retry`, since spreading undefined adds nothing. In other states a single "Dismiss"
  // is offered, which resets after a denial and otherwise calls `typeInstead`.
  const actions =
    state === 'failed'
      ? { ...(retry && { Retry: retry }), 'Type instead': typeInstead }
      : { Dismiss: state === 'denied' ? reset : typeInstead };
  return (
    <Notice tone={state === 'failed' ? 'error' : 'warning'}>
      {error}
      <div className={styles.noticeActions}>
        {Object.entries(actions).map(([label, act]) => (
          <Button key={label} variant="ghost" size="sm" onClick={act}>
            {label}
          </Button>
        ))}
      </div>
    </Notice>
  );
}
