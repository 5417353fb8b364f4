import { serverPath } from '#/api/serverPath.ts';
import {
  deleteHealthEvent,
  getHealth,
  healthEventQuery,
  inZone,
  sendHealth,
  tellHealth,
  useHealthMutation,
  useHealthQuery,
  useHealthUserId,
} from '../client.ts';
import { instantIfWaited, type Press } from '../press.ts';
import type { LevelReading } from '../records.ts';
import type {
  Feeling,
  FeelingDay,
  FeelingLevel,
  FeelingReminders,
  FeelingsSetup,
  FeelingTag,
  LevelDrawing,
  LevelStretch,
  MomentDraft,
  OverallAnswer,
  ReminderChange,
  SetupKind,
} from './records.ts';

const dayPath = (day: string) => serverPath`/feelings/days/${day}`;

export const useFeelingsSetup = () => useHealthQuery<FeelingsSetup>('/feelings/setup');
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

function saveItem<Item>(kind: SetupKind, body: object, uuid: string | undefined) {
  return uuid
    ? sendHealth<Item>('PUT', itemPath(kind, uuid), body)
    : sendHealth<Item>('POST', listPath(kind), body);
}

export const saveFeeling = (body: Body<Feeling>, uuid?: string) =>
  saveItem<Feeling>('feelings', body, uuid);

export const saveFeelingLevel = ({ key: _key, ...body }: Body<FeelingLevel>, uuid?: string) =>
  saveItem<FeelingLevel>('levels', body, uuid);

export const saveFeelingTag = (body: Body<FeelingTag>, uuid?: string) =>
  saveItem<FeelingTag>('tags', body, uuid);

export const archiveFeelingsItem = (kind: SetupKind, uuid: string) =>
  tellHealth('DELETE', itemPath(kind, uuid));

export const saveFeelingMoment = (body: MomentDraft, uuid?: string) =>
  uuid
    ? sendHealth<{ uuid: string }>('PUT', itemPath('moments', uuid), body, inZone())
    : sendHealth<{ uuid: string }>('POST', listPath('moments'), body, inZone());

export const postLevelReading = (level_uuid: string, value: number, at?: string) =>
  sendHealth<LevelReading>('POST', '/feelings/readings', { level_uuid, value, at });

export const saveDayOverall = (day: string, value: number, note: string | null) =>
  sendHealth<OverallAnswer>('PUT', dayPath(day), { value, note }, inZone());

export const createLevelStretch = (body: Body<LevelStretch>) =>
  sendHealth<{ stretch: LevelStretch }>('POST', '/feelings/stretches', body, inZone());

export const deleteLevelStretch = (uuid: string) =>
  tellHealth('DELETE', serverPath`/feelings/stretches/${uuid}`);

export const postLevelDrawing = (body: LevelDrawing) =>
  tellHealth('POST', '/feelings/drawings', body, inZone());

export const updateFeelingReminders = (change: ReminderChange) =>
  tellHealth('PUT', '/feelings/reminders', change, inZone());

export const useCreateMoment = () =>
  useHealthMutation(
    (feeling_uuid: string) =>
      saveFeelingMoment({ feeling_uuid, tag_uuids: [], note: null, level_values: [] }),
    { networkMode: 'always' },
  );

interface MomentSave {
  body: MomentDraft;
  /** What made the change, so that a failure can stand beside it. */
  control: string;
  /** Asked when its turn has come: whether a later save brings all that this one would. */
  isOvertaken: () => boolean;
}

export const useReplaceMoment = (uuid: string) =>
  useHealthMutation(
    async ({ body, isOvertaken }: MomentSave) => {
      if (!isOvertaken()) await saveFeelingMoment(body, uuid);
    },
    {
      networkMode: 'always',
      scope: `moment-${uuid}`,
      failedAfterLeaving: ({ body }) => ({
        message: 'Could not save what is behind the feeling.',
        text: body.note ?? undefined,
        key: `moment-${uuid}`,
      }),
    },
  );

export const useRemoveMoment = (uuid: string, onSaved: () => void) =>
  useHealthMutation(() => deleteHealthEvent(uuid), {
    scope: `moment-${uuid}`,
    deletes: healthEventQuery(useHealthUserId(), uuid).queryKey,
    onSaved,
  });

export const useCreateTag = () =>
  useHealthMutation(
    (label: string) => saveFeelingTag({ label, icon: 'icon:circle', archived: false }),
    { networkMode: 'always' },
  );

export const usePostReading = ({ uuid, name }: FeelingLevel) =>
  useHealthMutation(
    ({ value, at, press }: { value: number; at: string | undefined; press: Press }) =>
      postLevelReading(uuid, value, at ?? instantIfWaited(press)),
    {
      scope: `level-${uuid}`,
      failedAfterLeaving: () => ({ message: `Could not save the level ${name}.` }),
    },
  );

export const useSaveDayOverall = (day: string) =>
  useHealthMutation(({ value, note }: OverallAnswer) => saveDayOverall(day, value, note), {
    scope: `overall-${day}`,
    failedAfterLeaving: ({ note }) => ({
      message: 'Could not save the day overall.',
      text: note ?? undefined,
      key: `overall-${day}`,
    }),
  });

export const useChangeReminders = () =>
  useHealthMutation(updateFeelingReminders, {
    scope: 'feelings-reminders',
    failedAfterLeaving: () => ({ message: 'Could not save the reminder.' }),
  });
