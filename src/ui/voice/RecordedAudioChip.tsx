/*
 * Turns the recording's blob into a local address for the player and reports the user's choices
 * through callbacks. It keeps no state of its own: the checkbox shows `audio.keep`, so the caller
 * has to pass the changed recording back.
 */
import { X } from 'lucide-react';
import { useLocalAddress } from '#/ui/files/localAddress.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import type { RecordedAudio } from './recordedAudio.ts';
import { VoiceNotePlayer } from './VoiceNotePlayer.tsx';
import styles from './voice.module.css';

interface RecordedAudioChipProps {
  audio: RecordedAudio;
  onKeep: (keep: boolean) => void;
  onRemove: () => void;
}

/** The latest recording, to play, keep or discard. */
export function RecordedAudioChip({ audio, onKeep, onRemove }: RecordedAudioChipProps) {
  // While there is no address, the player is left out, but the recording can already be kept or
  // removed.
  const address = useLocalAddress(audio.blob);
  return (
    <div className={styles.row}>
      {address && <VoiceNotePlayer source={address} duration={audio.duration} />}
      <div className={styles.keepOrRemove}>
        <Checkbox label="Keep audio" checked={audio.keep} onChange={onKeep} />
        <IconButton label="Remove recording" onClick={onRemove}>
          <X size={16} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      </div>
    </div>
  );
}
