/*
 * Holds the reads and saves of Feelings against the health API. Queries return what the server
 * has, and setupAsLeft and dayAsLeft lay the saves still on their way over it. For that, a save
 * names the URL of the thing it is about, which must equal the one its row is drawn under. Changes
 * to a moment, a day's answer, a definition or a reminder are given as edits with `from` and `to`,
 * next to a function that reads the current record and one that builds the PUT.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { change, create, createRecord, fieldsAt, recordSender, request } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { attempt, drawnAs, listedIn, type SaveRequest, sender, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import {
  eventPath,
  getHealth,
  healthApiBase,
  healthEventQuery,
  healthQuery,
  healthUrl,
  healthUrlInZone,
  inZone,
  removeEvent,
  useHealthSave,
} from '../client.ts';
import type { LevelReading } from '../records.ts';
import {
  type DefinitionOf,
  type FeelingDay,
  type FeelingLevel,
  type FeelingMoment,
  type FeelingReminders,
  type FeelingsSetup,
  type MomentDraft,
  type MomentWhy,
  type NewDefinition,
  type OverallAnswer,
  type Reminder,
  type ReminderSetting,
  reminderChange,
  type SetupKind,
  whyOf,
} from './records.ts';

const dayPath = (day: string) => serverPath`/feelings/days/${day}`;

/**
 * Feelings sit at the root of their own path: 'feelings' gives /feelings, while 'tags' gives
 * /feelings/tags.
 */
const listPath = (kind: SetupKind | 'moments') =>
  kind === 'feelings' ? '/feelings' : serverPath`/feelings/${kind}`;
const itemPath = (kind: SetupKind | 'moments', uuid: string) =>
  listPath(kind) + serverPath`/${uuid}`;

const setupQuery = () => healthQuery<FeelingsSetup>('/feelings/setup');
export const useFeelingsSetup = () => useAsLeft(setupQuery(), setupAsLeft, healthApiBase);
export const getFeelingsSetup = () => getHealth<FeelingsSetup>('/feelings/setup');

/** The set-up as it was left, with what was added, changed or archived. */
function setupAsLeft(read: FeelingsSetup, { list }: OnTheirWay): FeelingsSetup {
  // Runs the same overlay for each of the three kinds; the casts are there because TypeScript
  // can't tie read[kind] to the generic kind.
  const left = <Kind extends SetupKind>(kind: Kind) =>
    list<DefinitionOf<Kind>, NewDefinition<Kind>>(read[kind] as DefinitionOf<Kind>[], {
      at: healthUrl(listPath(kind)),
      // The same URL that changeDefinition and useArchiveDefinition name, which is how their
      // unfinished saves find this row.
      pathOf: ({ uuid }) => healthUrl(itemPath(kind, uuid)),
      // A new definition is drawn from the values that were sent, with the id of its save as uuid.
      made: ({ id, values }) => ({ ...values, uuid: id }) as DefinitionOf<Kind>,
      inOrder: newLast,
    });
  return { feelings: left('feelings'), levels: left('levels'), tags: left('tags') };
}

/** The newest reading of each level. */
export const useLatestFeelings = () => useQuery(latestQuery());
const latestQuery = () => healthQuery<LevelReading[]>('/feelings/latest');

/**
 * The time zone goes along, because it decides which moments fall on a day.
 */
const feelingsDayQuery = (day: string) => healthQuery<FeelingDay>(dayPath(day), inZone());
export const useFeelingsDay = (day: string) => useQuery(feelingsDayQuery(day));
export const getFeelingsDay = (day: string) => getHealth<FeelingDay>(dayPath(day), inZone());

/** The same with what was pressed; the set-up has the names of the feelings. */
export function useDrawnDay(day: FeelingDay, setup: FeelingsSetup): FeelingDay {
  // dayAsLeft returns a new function on each call; the memo keeps it the same until the set-up
  // changes.
  const draw = useMemo(() => dayAsLeft(setup), [setup]);
  // Falls back to the day that was passed in while the query has no data of its own.
  return useAsLeft(feelingsDayQuery(day.date), draw, healthApiBase).data ?? day;
}

/** A day with the feelings and its answer as they were pressed. Its counts and pictures are the server's. */
const dayAsLeft =
  ({ feelings, tags }: FeelingsSetup) =>
  (day: FeelingDay, { list, changed }: OnTheirWay): FeelingDay => {
    const moments = list<FeelingMoment & Partial<MomentWhy>, MomentDraft>(day.moments, {
      at: healthUrl(listPath('moments')),
      // A moment is drawn under its event URL, not under /feelings/moments. aboutMoment must give
      // the same one.
      pathOf: ({ uuid }) => healthUrl(eventPath(uuid)),
      made({ id: uuid, values, pressedAt }) {
        // Until the server answers, the moment has the time of the press on this device.
        const at = new Date(pressedAt).toISOString();
        const feeling = feelings.find((one) => one.uuid === values.feeling_uuid);
        const why = { tags: [], note: null, level_points: [] };
        const isOfDay = toIsoDate(at) === day.date;
        // No row is made if the set-up lacks the feeling or the press belongs to another day: one
        // pressed at 23:59 is not drawn on the next day's list. The empty tags, note and points
        // match what useCreateMoment sends.
        return feeling && isOfDay ? { uuid, at, arrived: 'pressed', feeling, ...why } : undefined;
      },
      inOrder: newLast,
    }).map(({ tag_uuids, ...moment }) =>
      tag_uuids ? { ...moment, tags: tags.filter(({ uuid }) => tag_uuids.includes(uuid)) } : moment,
    );
    // The answer's URL is the plain day path, without the zone, as answerDay names it. No answer,
    // on the server or on its way, becomes null.
    return { ...day, moments, overall: changed(day.overall, healthUrl(dayPath(day.date))) ?? null };
  };

export const useFeelingsReminders = () => useQuery(remindersQuery());
const remindersQuery = () => healthQuery<FeelingReminders>('/feelings/reminders', inZone());

/** Where a day lists its moments, or the readings of its levels. */
const listedOn = (at: string | number, part: 'moments' | 'levels.dots') => ({
  url: healthUrlInZone(dayPath(toIsoDate(at))),
  part,
});

export const useCreateMoment = () =>
  useHealthSave(
    (feeling_uuid: string) =>
      listedIn(
        feelingsDayQuery(toIsoDate()),
        create<{ uuid: string }>({
          url: healthUrlInZone(listPath('moments')),
          data: { feeling_uuid, tag_uuids: [], note: null, level_values: [] },
          pressedAt: 'at',
          listed: listedOn(Date.now(), 'moments'),
          shown: { feeling: { uuid: feeling_uuid } },
        }),
      ),
    {
      // The check-in opens as soon as the feeling is kept, and loads the rest itself.
      waitsForReads: false,
      ifFailed: 'Could not keep how you feel.',
    },
  );

/**
 * A moment is removed as a health event, by the same uuid, and its event query is named as
 * deleted.
 */
export const useRemoveMoment = (uuid: string) =>
  useHealthSave(() => removeEvent(uuid), { deletes: healthEventQuery(uuid).queryKey });

/**
 * All that a save needs to find a moment: the uuid for its URL and the instant for the day that
 * lists it.
 */
type SentMoment = Pick<FeelingMoment, 'uuid' | 'at'>;

/**
 * Describes how to read and write what is behind a moment. The reading goes through the list of
 * its day, so `at` must fall on that day. Shared by changeWhy and tagMoment.
 */
const whyRecord = ({ uuid, at }: SentMoment) => ({
  read: () => {
    const { url: read, part } = listedOn(at, 'moments');
    // With the server's time: the one on view may still be that of this device.
    return fieldsAt({ read, id: uuid, part }, whyOf);
  },
  put: ({ levels, ...why }: MomentWhy): SaveRequest => {
    // The draft keeps levels by uuid, the request wants a list: { a: 40 } becomes [{ level_uuid:
    // 'a', value: 40 }], and no levels become an empty list.
    const level_values = Object.entries(levels).map(([level_uuid, value]) => ({
      level_uuid,
      value,
    }));
    const data = { ...why, level_values };
    return { url: healthUrlInZone(itemPath('moments', uuid)), method: 'PUT', data };
  },
  texts: ['note'],
});

/**
 * Needed because the PUT goes to /feelings/moments while the day draws its moments under their
 * event URL.
 */
const aboutMoment = ({ uuid }: SentMoment) => healthUrl(eventPath(uuid));

/** Changes a moment's tags, note and levels. */
const changeWhy = recordSender<SentMoment & Edit<MomentWhy>, MomentWhy>(
  'feelings/change-why',
  whyRecord,
  { aboutOf: aboutMoment },
);

/**
 * The source is the moment's own, so two moments don't share one. Only uuid and at are sent along,
 * not the whole moment on view.
 */
export const useChangeWhy = ({ uuid, at }: FeelingMoment) =>
  useHealthSave((edit: Edit<MomentWhy>) => changeWhy({ uuid, at, ...edit }), {
    source: `moment-${uuid}`,
    ifFailed: 'Could not save what is behind the feeling.',
    textOf: ({ to }) => to.note,
  });

interface NewReading {
  value: number;
  /** Defaults to the time of the press. */
  at?: string | undefined;
}

/**
 * Saves one value of a level. `day` is the day on view whose query is updated; `at` may give the
 * reading another time than now.
 */
export const usePostReading = ({ uuid: level_uuid, name, rhythm }: FeelingLevel, day: string) =>
  useHealthSave(
    ({ value, at }: NewReading) => {
      // `at` is put in the data only if it was given. The same instant, or else now, picks the day
      // that lists the reading.
      const posting = listedIn(
        feelingsDayQuery(day),
        create<LevelReading>({
          url: healthUrl('/feelings/readings'),
          data: { level_uuid, value, ...(at && { at }) },
          pressedAt: 'at',
          listed: listedOn(at ?? Date.now(), 'levels.dots'),
          shown: { details: { level_uuid, value } },
        }),
      );
      // Once a day, the next answer replaces the last.
      return rhythm === 'once_a_day' ? setting(posting, [day]) : posting;
    },
    {
      source: `level-${level_uuid} ${day}`,
      scope: `level-${level_uuid}`,
      // Its slider stays where it was moved until all is read again.
      store: (reading, { value }, cache) => {
        // The new reading goes in front and the older ones stay behind it, so a level can be
        // listed twice until the next read. A list that was never loaded stays unset.
        cache.setQueryData(latestQuery().queryKey, (all) => all && [reading, ...all]);
        // Only the entry of this level gets the value. Levels of another rhythm are not in
        // once_a_day, so for them the map changes nothing.
        const move = (one: FeelingDay['once_a_day'][number]) =>
          one.level.uuid === level_uuid ? { ...one, value } : one;
        cache.setQueryData(
          feelingsDayQuery(day).queryKey,
          (read) => read && { ...read, once_a_day: read.once_a_day.map(move) },
        );
      },
      ifFailed: `Could not save the level ${name}.`,
    },
  );

/** Null means not answered yet. */
type Answer = { [Field in keyof OverallAnswer]: OverallAnswer[Field] | null };

/**
 * Saves the answer for a whole day. The PUT carries the zone, but the URL it is about does not, to
 * match the one in dayAsLeft.
 */
const answerDay = recordSender(
  'feelings/answer-day',
  ({ date }: Edit<Answer> & { date: string }) => ({
    // A day without an answer reads as nulls, so that an edit has fields to compare with.
    read: async () => (await getFeelingsDay(date)).overall ?? { value: null, note: null },
    put: (data) => ({ url: healthUrlInZone(dayPath(date)), method: 'PUT', data }),
    texts: ['note'],
  }),
  { aboutOf: ({ date }) => healthUrl(dayPath(date)) },
);

export const useAnswerDay = (date: string) =>
  useHealthSave((edit: Edit<Answer>) => answerDay({ date, ...edit }), {
    ifFailed: 'Could not save the day overall.',
    textOf: ({ to }) => to.note,
  });

export const useCreateDefinition = <Kind extends SetupKind>(
  kind: Kind,
  options: SaveOptions<NewDefinition<Kind>, { uuid: string }> = {},
) =>
  useHealthSave(
    (data: NewDefinition<Kind>) =>
      listedIn(setupQuery(), create<{ uuid: string }>(creationOf(kind, data))),
    options,
  );

/**
 * Builds the request for a new definition, shared by useCreateDefinition and tagMoment so that
 * both are listed in the set-up alike. In changedBy, {uuid} is literal text and not filled in
 * here: for tags it ends in /feelings/tags/{uuid}.
 */
function creationOf<Kind extends SetupKind>(kind: Kind, data: NewDefinition<Kind>) {
  const url = healthUrl(listPath(kind));
  const listed = { url: healthUrl('/feelings/setup'), part: kind };
  return { url, data, listed, changedBy: `PUT ${url}/{uuid}` };
}

/**
 * Makes two requests in a fixed order: first the tag, as its uuid is needed, then the moment with
 * that tag added.
 */
const tagMoment = sender(
  'feelings/tag-moment',
  async ({ tag, ...moment }: SentMoment & { tag: NewDefinition<'tags'> }, memory, once) => {
    const { uuid } = await once('tag', () =>
      createRecord<{ uuid: string }>(creationOf('tags', tag), memory),
    );
    const { read, put } = whyRecord(moment);
    // Read again just before the PUT, which sends tags, note and levels together; the other fields
    // are passed back as they were read. The set below drops duplicates: [a, b] with c gives [a,
    // b, c], and with b stays [a, b].
    const why = await read();
    // The moment may be gone.
    const tag_uuids = [...new Set([...(why?.tag_uuids ?? []), uuid])];
    // If the moment is gone, no PUT is sent. The tag stays in the set-up and its uuid is returned
    // all the same.
    if (why) await attempt(memory, put({ ...why, tag_uuids }));
    return uuid;
  },
  aboutMoment,
);

/** Adds a tag to the set-up and to a moment, in one save. */
export const useTagMoment = ({ uuid, at }: FeelingMoment, onAdded: (uuid: string) => void) =>
  useHealthSave(
    (tag: NewDefinition<'tags'>) =>
      drawnAs(
        listedIn(setupQuery(), tagMoment({ uuid, at, tag }), 'tags'),
        healthUrl(listPath('tags')),
        tag,
      ),
    { onSaved: (_tag, uuid) => onAdded(uuid) },
  );

/** A level's reminder is part of the level, so the saves of both wait for each other. */
const setupScope = 'feelings-setup';

/**
 * The edit's fields are left open as object, since they differ by kind.
 */
interface ChangedDefinition extends Edit<object> {
  kind: SetupKind;
  uuid: string;
}

const changeDefinition = recordSender(
  'feelings/change-definition',
  ({ kind, uuid }: ChangedDefinition) => ({
    // Finds the definition in the set-up and takes off uuid and key, so that neither is sent back
    // in the PUT. The parameter is typed as a level, but the function runs for each kind.
    read: () =>
      fieldsAt(
        { read: healthUrl('/feelings/setup'), id: uuid, part: kind },
        ({ uuid: _uuid, key: _key, ...fields }: FeelingLevel) => fields,
      ),
    put: (data) => ({ url: healthUrl(itemPath(kind, uuid)), method: 'PUT', data }),
  }),
  { aboutOf: ({ kind, uuid }) => healthUrl(itemPath(kind, uuid)) },
);

/**
 * Shares its scope with archiving and with the reminders, while the source is the definition's
 * own.
 */
export const useChangeDefinition = (kind: SetupKind, uuid: string) =>
  useHealthSave((edit: Edit<object>) => changeDefinition({ kind, uuid, ...edit }), {
    source: `definition-${uuid}`,
    scope: setupScope,
    waitsForReads: false,
    ifFailed: 'Could not save the Feelings set-up.',
  });

export const useArchiveDefinition = (kind: SetupKind, uuid: string) =>
  useHealthSave<void>(
    () => {
      // No removal: it stays in the set-up, archived.
      const url = healthUrl(itemPath(kind, uuid));
      // Until the server has answered, the row is drawn with archived set to true under its own
      // URL.
      const archiving = setting(request({ url, method: 'DELETE' }), ['archived']);
      return drawnAs(archiving, url, { archived: true });
    },
    { scope: setupScope },
  );

const reminderOptions = {
  scope: setupScope,
  ifFailed: 'Could not save the reminder.',
};

/**
 * A function, so the URL is built with the zone each time something is sent.
 */
const putReminders = () =>
  ({ url: healthUrlInZone('/feelings/reminders'), method: 'PUT' }) as const;

/**
 * A reminder has no uuid here; its kind and level together identify it.
 */
type ReminderRow = Pick<Reminder, 'kind' | 'level_uuid'>;

/**
 * Both must match: the same kind with level a and with level b are two different rows.
 */
const isRow = (row: ReminderRow, one: ReminderRow) =>
  one.kind === row.kind && one.level_uuid === row.level_uuid;

const changeReminder = recordSender(
  'feelings/change-reminder',
  ({ row, from }: Edit<ReminderSetting> & { row: ReminderRow }) => ({
    read: async () => {
      const { reminders } = await getHealth<FeelingReminders>('/feelings/reminders', inZone());
      // A row that the server does not list counts as unchanged since the edit began, by falling
      // back to `from`.
      const { enabled, time } = reminders.find((one) => isRow(row, one)) ?? from;
      return { enabled, time };
    },
    put: (setting) => ({ ...putReminders(), data: reminderChange(row, setting) }),
  }),
);

export const useChangeReminder = ({ kind, level_uuid }: Reminder) => {
  // Only the two identifying fields are kept, so the settings on view don't travel along with the
  // edit.
  const row = { kind, level_uuid };
  return useHealthSave((edit: Edit<ReminderSetting>) => changeReminder({ row, ...edit }), {
    source: `reminder-${level_uuid ?? kind}`,
    // It is so, though it may not be read again.
    store: (_answer, { to }, cache) =>
      cache.setQueryData(remindersQuery().queryKey, (read) => {
        // Lays the new settings over the matching row and leaves the other reminders as they are.
        // If the reminders were never read, nothing is stored.
        const set = (one: Reminder) => (isRow(row, one) ? { ...one, ...to } : one);
        return read && { ...read, reminders: read.reminders.map(set) };
      }),
    ...reminderOptions,
  });
};

/**
 * Uses the same endpoint as the reminders but sends only the edit's `to`, which holds
 * yesterday_if_open and no reminder row. It shares their scope too, so it waits its turn with
 * them.
 */
export const useOfferYesterday = () =>
  useHealthSave(
    (edit: Edit<Pick<FeelingReminders, 'yesterday_if_open'>>) =>
      change({ ...putReminders(), data: edit.to, ...edit }),
    { source: 'reminder-yesterday', ...reminderOptions },
  );
