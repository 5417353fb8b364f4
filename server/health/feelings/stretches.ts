/*
 * Stores levels that were drawn over a day, as stretches of timed points or as drawings. Both go
 * through `checkDrawable` before anything is written: the level has to exist and the day must
 * still be open.
 */
import { randomUUID } from 'node:crypto';
import type { LevelDrawing, LevelStretch } from '#/apps/health/feelings/records.ts';
import { daysBetween } from '../../days.ts';
import { found, Refusal } from '../../family.ts';
import type { Health } from '../area.ts';
import { todayOf } from '../refusals.ts';
import { storedDrawings, storedLevels, storedStretches } from './stored.ts';

/** Today and yesterday. */
export const isOpen = (health: Health, date: string): boolean =>
  [0, 1].includes(daysBetween(date, todayOf(health)));

export function addStretch(health: Health, stretch: Omit<LevelStretch, 'uuid'>): LevelStretch {
  checkDrawable(health, stretch);
  const { points, date } = stretch;
  // Not limited to the day's own bounds: the rest of an older stretch may be from another time zone.
  const isNearItsDay = (at: string) => Math.abs(daysBetween(date, at.slice(0, 10))) <= 1;
  // Each point must be later than the one before it, so two equal times are refused. For a stretch
  // on 9 March, points dated from 8 to 10 March pass.
  if (!points.every(({ at }, index) => isNearItsDay(at) && at > (points[index - 1]?.at ?? ''))) {
    throw new Refusal(422, 'The points must lie on their day, in time order.');
  }
  const uuid = randomUUID();
  return storedStretches(health).save(uuid, { ...stretch, uuid });
}

export function removeStretch(health: Health, uuid: string): void {
  // Refuses an unknown uuid. The day isn't checked, so older stretches can be removed too.
  storedStretches(health).remove(found(storedStretches(health).get(uuid), 'Stretch').uuid);
}

export function addDrawing(health: Health, drawing: LevelDrawing): string {
  checkDrawable(health, drawing);
  const uuid = randomUUID();
  storedDrawings(health).save(uuid, drawing);
  return uuid;
}

/**
 * Takes only the two fields that stretches and drawings have in common, so one check serves both.
 */
function checkDrawable(health: Health, drawn: { date: string; level_uuid: string }): void {
  found(storedLevels(health).get(drawn.level_uuid), 'Level');
  if (!isOpen(health, drawn.date)) {
    throw new Refusal(422, 'Only today and yesterday can still be drawn.');
  }
}
