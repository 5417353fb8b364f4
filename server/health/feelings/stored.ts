import type {
  Feeling,
  FeelingLevel,
  FeelingsSetup,
  FeelingTag,
  LevelDrawing,
  LevelStretch,
  OverallAnswer,
  ReminderSetting,
} from '#/apps/health/feelings/records.ts';
import type { Health } from '../area.ts';

/** `since` is when it was last set. Whether a level's reminder is on is only stored in the level. */
type StoredReminder = ReminderSetting & { since: string };

const kind =
  <Item extends object>(name: string) =>
  ({ store, userId }: Health) =>
    store.records<Item>(`health-${name}`, userId);

export const storedFeelings = kind<Feeling>('feelings');
export const storedLevels = kind<FeelingLevel>('feeling-levels');
export const storedTags = kind<FeelingTag>('feeling-tags');
export const storedStretches = kind<LevelStretch>('level-stretches');
export const storedDrawings = kind<LevelDrawing>('level-drawings');
/** By day. */
export const storedOveralls = kind<OverallAnswer & { date: string }>('day-overalls');
/** By the level's uuid, or by kind for the two others. */
export const storedReminders = kind<StoredReminder>('feeling-reminders');
export const storedChoices = kind<{ on: boolean }>('feeling-choices');

export const setupOf = (health: Health): FeelingsSetup => ({
  feelings: storedFeelings(health).list().sort(byOrder),
  levels: storedLevels(health).list().sort(byOrder),
  tags: storedTags(health).list(),
});

const byOrder = (one: { order: number }, other: { order: number }) => one.order - other.order;
