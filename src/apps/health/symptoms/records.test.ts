import { expect, test } from 'vitest';
import type { Episode } from '../records.ts';
import { defaultSymptomSettings, detailsAt, episodeEdit, type SymptomFields } from './records.ts';
import { newTagGroup, withWhereGroup } from './setup/groups.ts';
import {
  offeredPlaces,
  scheduleDraft,
  scheduleOf,
  scheduleProblem,
} from './treatments/schedule.ts';

const other = { group_uuid: 'feels', name: 'Feels', labels: ['Dull'] };
const grouped_labels = [{ group_uuid: 'cause', name: 'Old name', labels: ['Sun', 'Wine'] }, other];
const episode = { revision: 4, details: { ...detailsAt(null), grouped_labels } } as Episode;
const symptom: SymptomFields = {
  ...defaultSymptomSettings,
  name: 'Rash',
  order: 0,
  archived: false,
};

test.each([
  [{ toggle: 'Sun' }, ['Wine']],
  [{ toggle: 'Noise' }, ['Sun', 'Wine', 'Noise']],
  [{ add: ['Noise', 'Sun', 'Noise'] }, ['Sun', 'Wine', 'Noise']],
])('a change of tags is merged into the known ones: %o', (change, labels) => {
  const group = { group_uuid: 'cause', name: 'Cause' };
  expect(episodeEdit(episode, { label_change: { ...group, ...change } })).toEqual({
    expected_revision: 4,
    details: { ...episode.details, grouped_labels: [other, { ...group, labels }] },
  });
});

test('details are always sent complete, and only if they change', () => {
  expect(episodeEdit(episode, { ended_at: null })).toEqual({
    expected_revision: 4,
    ended_at: null,
  });
  const { details } = episodeEdit(episode, { details: { note: 'Long day' } });
  expect(details).toEqual({ ...episode.details, note: 'Long day' });
});

test('a symptom with places gets a Where group, unless it has one of that name', () => {
  expect(withWhereGroup(symptom).groups).toEqual([]);
  const mapped = withWhereGroup({ ...symptom, map: 'hand' });
  expect(mapped.groups).toMatchObject([{ uuid: mapped.place_group_uuid, name: 'Where' }]);
  const groups = [newTagGroup('WHERE')];
  expect(withWhereGroup({ ...symptom, groups, several_at_once: true })).toMatchObject({
    groups,
    place_group_uuid: groups[0]?.uuid,
  });
});

test('a Where tag named like a body place is not offered twice', () => {
  const tags = ['Left palm', 'Eyelids'].map((label) => ({ label, icon: null }));
  const where = { ...newTagGroup(), tags };
  const offered = offeredPlaces({ ...symptom, groups: [where], place_group_uuid: where.uuid });
  expect([...offered].slice(42)).toEqual([['eyelids', 'Eyelids']]);
});

test.each<[Partial<ReturnType<typeof scheduleDraft>>, boolean]>([
  [{ every: '60', stop_after_days: ' ' }, true],
  [{ every: '61' }, false],
  [{ every: '1.5' }, false],
  [{ mode: 'weekdays' }, false],
  [{ mode: 'weekdays', weekdays: [0], every: '' }, false],
  [{ times: ['09:00', ''] }, false],
  [{ times: ['09:00', '09:00'] }, false],
  [{ stop_after_days: '0' }, false],
])('a schedule with %o can be saved: %s', (typed, isSound) => {
  expect(!scheduleProblem(scheduleOf({ ...scheduleDraft(null), ...typed }))).toBe(isSound);
});
