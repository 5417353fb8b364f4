import { useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { keptWrite, lastingWrite } from '#/api/keptWrites.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, merged, onNewest } from '#/api/newest.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import {
  deleteHealth,
  deleteHealthEvent,
  getHealth,
  healthEventQuery,
  healthQuery,
  healthQueryKeys,
  inZone,
  sendHealth,
  tellHealth,
  useHealthMutation,
  useHealthQuery,
} from '../client.ts';
import { instantIfWaited, type Press } from '../press.ts';
import type { LevelReading } from '../records.ts';
import { refusalText } from '../saveErrorText.ts';
import {
  definitionOf,
  type Feeling,
  type FeelingDay,
  type FeelingLevel,
  type FeelingMoment,
  type FeelingReminders,
  type FeelingsSetup,
  type FeelingTag,
  type LevelDrawing,
  type LevelStretch,
  type MomentDraft,
  type MomentWhy,
  type OverallAnswer,
  type ReminderChange,
  type SetupKind,
  whyOf,
  withDefinition,
} from './records.ts';

const dayPath = (day: string) => serverPath`/feelings/days/${day}`;

const setupQuery = () => healthQuery<FeelingsSetup>('/feelings/setup');
export const useFeelingsSetup = () => useQuery(setupQuery());
export const getFeelingsSetup = () => getHealth<FeelingsSetup>('/feelings/setup');

/** The newest reading of each level. */
export const useLatestFeelings = () => useHealthQuery<LevelReading[]>('/feelings/latest');

export const useFeelingsDay = (day: string) => useHealthQuery<FeelingDay>(dayPath(day), inZone());
export const getFeelingsDay = (day: string) => getHealth<FeelingDay>(dayPath(day), inZone());

export const useFeelingsReminders = () =>
  useHealthQuery<FeelingReminders>('/feelings/reminders', inZone());

type Body<Item> = Omit<Item, 'uuid'>;

const listPath = (kind: SetupKind | 'moments') =>
  kind === 'feelings' ? '/feelings' : serverPath`/feelings/${kind}`;
const itemPath = (kind: SetupKind | 'moments', uuid: string) =>
  listPath(kind) + serverPath`/${uuid}`;

const create = <Item>(kind: SetupKind, body: Body<Item>) =>
  sendHealth<Item>('POST', listPath(kind), body);

export const createFeeling = (body: Body<Feeling>) => create<Feeling>('feelings', body);
export const createFeelingLevel = (body: Body<FeelingLevel>) =>
  create<FeelingLevel>('levels', body);
export const createFeelingTag = (body: Body<FeelingTag>) => create<FeelingTag>('tags', body);

interface DefinitionEdit extends Edit<object> {
  kind: SetupKind;
  uuid: string;
}

/** Changes a feeling, level or tag, and returns the resulting set-up. */
export const changeDefinition = keptWrite(
  'feelings/definition',
  async ({ kind, uuid, from, to }: DefinitionEdit) => {
    const setup = await getFeelingsSetup();
    const {
      uuid: _uuid,
      key: _key,
      ...body
    } = merged<Record<string, unknown>>(from, to, { ...definitionOf(setup, kind, uuid) });
    const saved = await sendHealth<{ uuid: string }>('PUT', itemPath(kind, uuid), body);
    return withDefinition(setup, kind, saved);
  },
  true,
);

export const archiveDefinition = keptWrite(
  'feelings/archive-definition',
  ({ kind, uuid }: { kind: SetupKind; uuid: string }) => deleteHealth(itemPath(kind, uuid)),
);

export const saveFeelingMoment = (body: MomentDraft, uuid?: string) =>
  uuid
    ? sendHealth<{ uuid: string }>('PUT', itemPath('moments', uuid), body, inZone())
    : sendHealth<{ uuid: string }>('POST', listPath('moments'), body, inZone());

interface NewReading {
  level_uuid: string;
  value: number;
  /** Defaults to the time of the press. */
  at?: string | undefined;
  press: Press;
}

export const postLevelReading = keptWrite(
  'feelings/reading',
  ({ level_uuid, value, at, press }: NewReading) =>
    sendHealth<LevelReading>('POST', '/feelings/readings', {
      level_uuid,
      value,
      at: at ?? instantIfWaited(press),
    }),
);

/** Null means not answered yet. */
type Answer = { [Field in keyof OverallAnswer]: OverallAnswer[Field] | null };

export const saveDayOverall = keptWrite(
  'feelings/day-overall',
  ({ date, ...edit }: Edit<Partial<Answer>> & { date: string }) =>
    onNewest<Answer, OverallAnswer>({
      read: async () => (await getFeelingsDay(date)).overall ?? { value: null, note: null },
      put: (answer) => sendHealth<OverallAnswer>('PUT', dayPath(date), answer, inZone()),
      texts: ['note'],
    })(edit),
  true,
);

export const createLevelStretch = (body: Body<LevelStretch>) =>
  sendHealth<{ stretch: LevelStretch }>('POST', '/feelings/stretches', body, inZone());

export const deleteLevelStretch = (uuid: string) =>
  deleteHealth(serverPath`/feelings/stretches/${uuid}`);

export const postLevelDrawing = (body: LevelDrawing) =>
  tellHealth('POST', '/feelings/drawings', body, inZone());

export const updateFeelingReminders = keptWrite('feelings/reminders', (change: ReminderChange) =>
  tellHealth('PUT', '/feelings/reminders', change, inZone()),
);

export const useCreateMoment = () =>
  useHealthMutation(
    (feeling_uuid: string) =>
      saveFeelingMoment({ feeling_uuid, tag_uuids: [], note: null, level_values: [] }),
    {
      madeIn: madeIn(
        healthQuery<FeelingDay>(dayPath(useToday()), inZone()),
        ({ moments }: FeelingDay, feeling_uuid): { uuid: string }[] =>
          moments.filter(({ feeling }) => feeling.uuid === feeling_uuid),
      ),
    },
  );

export const useRemoveMoment = (uuid: string, onSaved: () => void) =>
  useHealthMutation(deleteHealthEvent, {
    scope: momentScope(uuid),
    deletes: healthEventQuery(uuid).queryKey,
    onSaved,
  });

const momentScope = (uuid: string) => `moment-${uuid}`;

export interface WhyEdit extends Edit<Partial<MomentWhy>> {
  moment: FeelingMoment;
}

/** Applies the changes to a moment's tags, note and levels to the moment as the server has it. */
export const saveWhy = lastingWrite('feelings/why', ({ moment, from, to }: WhyEdit) => {
  const { uuid, at, feeling } = moment;
  return onNewest<MomentWhy, unknown>({
    read: async () => {
      const { moments } = await getFeelingsDay(toIsoDate(at));
      const newest = moments.find((one) => one.uuid === uuid);
      if (!newest) throw new ApiError('The moment is gone.', 404, null);
      return whyOf(newest);
    },
    put: ({ levels, ...why }) =>
      saveFeelingMoment(
        {
          feeling_uuid: feeling.uuid,
          at,
          ...why,
          level_values: Object.entries(levels).map(([level_uuid, value]) => ({
            level_uuid,
            value,
          })),
        },
        uuid,
      ),
    texts: ['note'],
  })({ from, to });
});

export const useWriteWhy = <Sent extends WhyEdit>(
  { uuid }: FeelingMoment,
  request: (sent: Sent) => Promise<unknown>,
  textOf: () => string | undefined,
) =>
  useHealthMutation(Object.assign(request, { waits: saveWhy.waits }), {
    scope: momentScope(uuid),
    failedAfterLeaving: () => ({
      message: 'Could not save what is behind the feeling.',
      text: textOf(),
      key: momentScope(uuid),
    }),
  });

export const useCreateTag = () =>
  useHealthMutation(
    (label: string) => createFeelingTag({ label, icon: 'icon:circle', archived: false }),
    {
      madeIn: madeIn(setupQuery(), ({ tags }: FeelingsSetup, label) =>
        tags.filter((tag) => tag.label === label),
      ),
    },
  );

/** Finds a new feeling, level or tag that was saved although its answer was lost. */
export const useDefinitionMade = () =>
  madeIn(setupQuery(), (setup: FeelingsSetup, kind: SetupKind): { uuid: string }[] => setup[kind]);

export const usePostReading = ({ uuid, name }: FeelingLevel) =>
  useHealthMutation(postLevelReading, {
    scope: `level-${uuid}`,
    failedAfterLeaving: () => ({ message: `Could not save the level ${name}.` }),
  });

export const useSaveDayOverall = (day: string) =>
  useHealthMutation(saveDayOverall, {
    scope: `overall-${day}`,
    failedAfterLeaving: ({ to }) => ({
      message: 'Could not save the day overall.',
      text: to.note ?? undefined,
      key: `overall-${day}`,
    }),
  });

/** A level's reminder is part of the level, so the writes of both wait for each other. */
const setupScope = 'feelings-setup';

/** Edits the definitions. Each edit is shown at once. */
export const useSetupChanges = (setup: FeelingsSetup) =>
  useQuickChanges(setup, {
    key: setupQuery().queryKey,
    changes: healthQueryKeys.all,
    scope: setupScope,
    failedAfterLeaving: 'Could not save the Feelings set-up.',
    reasonOf: refusalText,
  });

export const useArchiveDefinition = () =>
  useHealthMutation(archiveDefinition, { scope: setupScope });

export const useChangeReminders = () =>
  useHealthMutation(updateFeelingReminders, {
    scope: setupScope,
    failedAfterLeaving: () => ({ message: 'Could not save the reminder.' }),
  });
