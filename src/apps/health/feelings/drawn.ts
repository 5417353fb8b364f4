import type { Edit } from '#/api/merging.ts';
import { newLast, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { eventPath, healthUrl } from '../client.ts';
import type { LevelReading } from '../records.ts';
import { itemPath, listPath, type NewReading } from './client.ts';
import {
  arrivals,
  type DefinitionOf,
  type FeelingDay,
  type FeelingLevel,
  type FeelingMoment,
  type FeelingsSetup,
  type MomentDraft,
  type MomentWhy,
  type NewDefinition,
  type SetupKind,
} from './records.ts';

/** A day with the feelings, levels and answers as they were pressed. */
export function useDrawnDay(day: FeelingDay, { feelings, tags }: FeelingsSetup): FeelingDay {
  const { list, sent } = useOnTheirWay();
  const isOfDay = (at: string) => toIsoDate(at) === day.date;
  const moments = list<FeelingMoment, MomentDraft>(day.moments, {
    at: healthUrl(listPath('moments')),
    pathOf: ({ uuid }) => healthUrl(eventPath(uuid)),
    made({ id: uuid, values, pressedAt }) {
      const at = new Date(pressedAt).toISOString();
      const feeling = feelings.find((one) => one.uuid === values.feeling_uuid);
      const why = { tags: [], note: null, level_points: [] };
      return feeling && isOfDay(at) ? { uuid, at, arrived: 'pressed', feeling, ...why } : undefined;
    },
    inOrder: (one, other) => Date.parse(one.at) - Date.parse(other.at),
  });
  const withWhy = (moment: FeelingMoment): FeelingMoment => {
    const [edit] = sent<Partial<Edit<MomentWhy>>>(healthUrl(eventPath(moment.uuid))).slice(-1);
    const chosen = edit?.to && tags.filter(({ uuid }) => edit.to?.tag_uuids.includes(uuid));
    return chosen ? { ...moment, tags: chosen } : moment;
  };
  const readings = useReadingsOnTheirWay().filter(({ started_at }) => isOfDay(started_at));
  const lastValue = (level: FeelingLevel) =>
    readings.findLast(({ details }) => details.level_uuid === level.uuid)?.details.value;
  const counts = { ...day.counts };
  for (const arrived of arrivals) {
    const countIn = (all: FeelingMoment[]) => all.filter((one) => one.arrived === arrived).length;
    counts[arrived] += countIn(moments) - countIn(day.moments);
  }
  return {
    ...day,
    counts,
    moments: moments.map(withWhy),
    levels: day.levels.map((picture) => {
      const own = readings.filter(({ details }) => details.level_uuid === picture.level.uuid);
      return own.length > 0 ? { ...picture, dots: [...picture.dots, ...own] } : picture;
    }),
    once_a_day: day.once_a_day.map(({ level, value }) => ({
      level,
      value: lastValue(level) ?? value,
    })),
  };
}

/** Oldest first. */
export const useReadingsOnTheirWay = () =>
  useOnTheirWay().list<LevelReading, NewReading & { level_uuid: string }>([], {
    at: healthUrl('/feelings/readings'),
    made: ({ id: uuid, values: { level_uuid, value, at }, pressedAt }) => ({
      ...{ uuid, type: 'level', revision: 0, source: 'app', ended_at: null },
      started_at: at ?? new Date(pressedAt).toISOString(),
      details: { level_uuid, value, arrived: 'pressed' },
    }),
    inOrder: (one, other) => Date.parse(one.started_at) - Date.parse(other.started_at),
  });

/** The set-up as it was left, with what was added, changed or archived. */
export function useDrawnSetup(setup: FeelingsSetup): FeelingsSetup {
  const { list, sent } = useOnTheirWay();
  const drawn = <Kind extends SetupKind>(kind: Kind) => {
    const pathOf = ({ uuid }: { uuid: string }) => healthUrl(itemPath(kind, uuid));
    const all = list<DefinitionOf<Kind>, NewDefinition<Kind>>(
      [...setup[kind]] as DefinitionOf<Kind>[],
      {
        at: healthUrl(listPath(kind)),
        pathOf,
        made: ({ id, values }) => ({ ...values, uuid: id }) as DefinitionOf<Kind>,
        inOrder: newLast,
      },
    );
    const isArchived = (item: { uuid: string }) =>
      sent<{ method?: string }>(pathOf(item)).some(({ method }) => method === 'DELETE');
    return all.map((item) => (isArchived(item) ? { ...item, archived: true } : item));
  };
  return { feelings: drawn('feelings'), levels: drawn('levels'), tags: drawn('tags') };
}
