/*
 * Covers how changes to an episode are merged and sent, how a symptom gets its group of places,
 * which places are offered, and which treatment schedules can be saved. The fixtures are shared by
 * the tests, so the functions under test must return new objects and leave their input as it is.
 */
import { expect, test } from 'vitest';
import type { Episode } from '../records.ts';
import {
  defaultSymptomSettings,
  detailsAt,
  episodeEdit,
  type SymptomFields,
  withChange,
} from './records.ts';
import { newTagGroup, withWhereGroup } from './setup/groups.ts';
import {
  offeredPlaces,
  scheduleDraft,
  scheduleOf,
  scheduleProblem,
} from './treatments/schedule.ts';

const other = { group_uuid: 'feels', name: 'Feels', labels: ['Dull'] };
const grouped_labels = [{ group_uuid: 'cause', name: 'Old name', labels: ['Sun', 'Wine'] }, other];
const details = { ...detailsAt(null), grouped_labels };
const episode = { revision: 4, peak: 5, details } as Episode;
const symptom: SymptomFields = {
  ...defaultSymptomSettings,
  name: 'Rash',
  order: 0,
  archived: false,
};

// Sun is already chosen, so choosing it again neither repeats nor moves it. The edited group goes
// behind the others and takes the name given with the change, which replaces "Old name".
test.each([
  [{ Sun: false }, ['Wine']],
  [{ Noise: true, Sun: true }, ['Sun', 'Wine', 'Noise']],
])('a change of tags is merged into the known ones: %o', (to, labels) => {
  const group = { group_uuid: 'cause', name: 'Cause' };
  expect(episodeEdit(episode, { group, to })).toEqual({
    details: { ...episode.details, grouped_labels: [other, { ...group, labels }] },
  });
});

test('a reading that had to wait is sent with its time, among the earlier ones', () => {
  const change = { to: { intensity: 7, pressed: 0 } };
  // Without a time the reading goes out alone and the pressed time is left out. With one, the
  // complete details are sent instead.
  expect(episodeEdit(episode, change)).toEqual({ intensity_update: { intensity: 7 } });
  const { details } = episodeEdit(episode, change, '2026-03-09T09:30:00Z');
  const intensity_updates = [{ at: '2026-03-09T09:30:00Z', intensity: 7 }];
  expect(details).toEqual({ ...episode.details, intensity_updates });
  // The same change is applied twice. Its pressed time of 0 becomes the same timestamp both times,
  // so the second call finds the reading and returns the episode unchanged. The peak stays at 5
  // although the reading is 7.
  const drawn = withChange(withChange(episode, change), change);
  expect(drawn).toMatchObject({ intensity: 7, peak: episode.peak });
  expect(drawn.details.intensity_updates).toHaveLength(1);
});

test('a symptom with places gets a Where group, unless it has one of that name', () => {
  expect(withWhereGroup(symptom).groups).toEqual([]);
  const mapped = withWhereGroup({ ...symptom, map: 'hand' });
  expect(mapped.groups).toMatchObject([{ uuid: mapped.place_group_uuid, name: 'Where' }]);
  // The name matches whatever its case, and several_at_once calls for a group even without a map.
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
  // The 42 body places fill the front of the list. "Left palm" is already one of them, so one tag
  // is left, under its name in lower case.
  expect([...offered].slice(42)).toEqual([['eyelids', 'Eyelids']]);
});

// The first row passes at the upper limit of 60 with a blank stop, which shows that the rest of
// the draft is sound. Times may be neither empty nor repeated, and weekdays mode needs a day.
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
