/*
 * Starts from a moment's uuid and collects what its editor needs through a chain of reads. The
 * health event gives the date, the date picks the day, and the day's list gives the moment itself.
 * The set-up and the latest readings are read alongside, and `kept` stays undefined until these
 * reads have data and the day lists the uuid.
 */
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { useHealthEvent } from '../../client.ts';
import type { LevelReading } from '../../records.ts';
import { useFeelingsDay, useFeelingsSetup, useLatestFeelings } from '../client.ts';
import {
  type FeelingDay,
  type FeelingMoment,
  type FeelingsSetup,
  previousLevelReadings,
} from '../records.ts';

export interface KeptMoment {
  moment: FeelingMoment;
  day: FeelingDay;
  setup: FeelingsSetup;
  /** Each level's last reading before it, by the level's uuid. */
  previous: ReadonlyMap<string, LevelReading>;
}

/** Everything needed to edit a moment. Its event tells which day lists it. */
export function useKeptMoment(uuid: string) {
  const today = useToday();
  const event = useHealthEvent(uuid);
  // Until the event arrives, today stands in, so today's day is read first. For a moment of an
  // earlier day the hook then switches to that day.
  const date = event.data ? toIsoDate(event.data.started_at) : today;
  const day = useFeelingsDay(date);
  const setup = useFeelingsSetup();
  const latest = useLatestFeelings();
  const moment = day.data?.moments.find((listed) => listed.uuid === uuid);
  const kept: KeptMoment | undefined = moment &&
    day.data &&
    setup.data &&
    latest.data && {
      moment,
      day: day.data,
      setup: setup.data,
      previous: previousLevelReadings(moment, latest.data, day.data.levels),
    };
  // `isFetching` counts for the day because a cached copy isn't pending, yet may have been read
  // before the moment was listed. Without it, a missing moment could be taken as final while the
  // day is still being read again.
  const isLoading = day.isFetching || [event, day, setup, latest].some((read) => read.isPending);
  return { date, kept, isLoading, failure: couldNotLoad('this feeling', event) };
}
