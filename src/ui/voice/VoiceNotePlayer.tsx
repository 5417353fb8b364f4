/*
 * Plays one recording through a hidden audio element. A press loads the address, hands it to the
 * element and starts it; the element's own events then move the state between playing and paused,
 * also when the recording ends. A failure while loading or playing returns to paused and shows a
 * message.
 */
import { AudioLines, Pause, Play } from 'lucide-react';
import { useRef, useState } from 'react';
import { formatMinSec } from '#/ui/dates/clock.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useAuthenticatedAudio } from './useAuthenticatedAudio.ts';
import styles from './VoiceNotePlayer.module.css';

interface VoiceNotePlayerProps {
  /** A journal path on the server, or a local URL. */
  source: string;
  /** In seconds. */
  duration?: number | null | undefined;
  label?: string | undefined;
}

/** Plays a recording, which is only loaded when first played. */
export function VoiceNotePlayer(props: VoiceNotePlayerProps) {
  // Another recording resets the state.
  return <Player key={props.source} {...props} />;
}

function Player({ source, duration, label = 'Voice note' }: VoiceNotePlayerProps) {
  const load = useAuthenticatedAudio(source);
  const audio = useRef<HTMLAudioElement>(null);
  const [state, setState] = useState<'paused' | 'starting' | 'playing'>('paused');
  const [hasFailed, setHasFailed] = useState(false);
  const isPlaying = state === 'playing';
  const Icon = isPlaying ? Pause : Play;

  const fail = () => {
    // Back to paused, so that another press tries again.
    setState('paused');
    setHasFailed(true);
  };
  const play = async (element: HTMLAudioElement) => {
    setState('starting');
    const address = await load();
    // Setting `src` starts the media over, so an unchanged address is left alone and playback
    // resumes where it was paused. After an error it is set again, to load anew. The attribute is
    // compared because the `src` property would give the resolved URL.
    if (element.getAttribute('src') !== address || element.error) element.src = address;
    // Rejects if playback can't start; `press` catches that, as it does a failed load.
    await element.play();
    setState('playing');
    // An earlier failure stays visible until playback has really started.
    setHasFailed(false);
  };
  const press = () => {
    // Pausing sets no state here, as `onPause` does. While starting, neither branch applies, so a
    // second press can't load twice: `aria-disabled` alone doesn't stop clicks.
    if (isPlaying) audio.current?.pause();
    else if (state === 'paused' && audio.current) play(audio.current).catch(fail);
  };

  return (
    <div className={styles.player}>
      <div className={styles.note}>
        <IconButton
          className={styles.button}
          label={`${isPlaying ? 'Pause' : 'Play'} ${label}`}
          // Not `disabled`, so that the button keeps the focus and can pause.
          aria-disabled={state === 'starting' || undefined}
          onClick={press}
        >
          <Icon size={14} fill="currentColor" aria-hidden="true" />
        </IconButton>
        <AudioLines className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
        <span>
          {label}
          {typeof duration === 'number' && ` · ${formatMinSec(duration)}`}
        </span>
      </div>
      {/* biome-ignore lint/a11y/useMediaCaption: the transcript is shown beside it. */}
      <audio
        ref={audio}
        preload="none"
        onPlaying={() => setState('playing')}
        onPause={() => setState('paused')}
        onEnded={() => setState('paused')}
        onError={fail}
      />
      {hasFailed && (
        <span role="alert" className={styles.failure}>
          Could not play this recording.
        </span>
      )}
    </div>
  );
}
