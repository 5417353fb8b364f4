import { useState } from 'react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { pressNow } from '../../press.ts';
import { usePostReading } from '../client.ts';
import { LevelSlider, type LevelSliderProps } from './LevelSlider.tsx';

interface LevelReadingSliderProps extends Pick<LevelSliderProps, 'level' | 'value' | 'hint'> {
  /** The instant of its readings; defaults to the current time. */
  at?: string | undefined;
}

/** Each move saves a reading. It remembers the last one, so use the level and the day as its `key`. */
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
