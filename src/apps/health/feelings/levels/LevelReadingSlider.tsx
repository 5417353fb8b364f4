import { useState } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { pressNow } from '../../press.ts';
import { usePostReading } from '../client.ts';
import { LevelSlider, type LevelSliderProps } from './LevelSlider.tsx';

interface LevelReadingSliderProps extends Pick<LevelSliderProps, 'level' | 'value' | 'hint'> {
  /** The instant of its readings, where that is not the present one. */
  at?: string | undefined;
}

/** Each move is a reading. It remembers its last one, so key it by all that it stands for. */
export function LevelReadingSlider({ level, value, at, hint }: LevelReadingSliderProps) {
  const post = usePostReading(level);
  const [sent, setSent] = useState<number>();
  const move = (moved: number) => {
    setSent(moved);
    post.mutate(
      { level_uuid: level.uuid, value: moved, at, press: pressNow() },
      { onSettled: (reading) => setSent(reading?.details.value) },
    );
  };
  return (
    <LevelSlider
      level={level}
      value={sent ?? value}
      hint={hint ?? (post.data && `moved now · ${formatClockTime(post.data.started_at)}`)}
      write={post}
      onCommit={move}
    />
  );
}
