import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { LevelReading } from '../../records.ts';
import { usePostReading } from '../client.ts';
import { LevelSlider, type LevelSliderProps } from './LevelSlider.tsx';

interface LevelReadingSliderProps extends Pick<LevelSliderProps, 'level' | 'value' | 'hint'> {
  /** The instant of its readings; defaults to the current time. */
  at?: string | undefined;
}

/** Each move saves a reading. It remembers the last one, so use the level and the day as its `key`. */
export function LevelReadingSlider({ level, value, at, hint }: LevelReadingSliderProps) {
  const post = usePostReading(level, toIsoDate(at ?? Date.now()));
  const last = post.isSuccess ? (post.lastSave?.state.data as LevelReading) : undefined;
  return (
    <>
      <LevelSlider
        level={level}
        value={post.isPending ? post.variables.value : value}
        hint={hint ?? (last && `moved now · ${formatClockTime(last.started_at)}`)}
        onCommit={(moved) => post.mutate({ value: moved, at })}
      />
      <HealthSaveFailure saving={post} />
    </>
  );
}
