import type { HealthErrorCode } from '#/apps/health/saveErrorText.ts';
import { dayIn } from '../days.ts';
import { Refusal, type Request } from '../family.ts';
import * as field from '../schemas.ts';
import type { Health } from './area.ts';

/** Rejects with a code for which the screens have a message. */
export function refuse(code: HealthErrorCode): never {
  throw new Refusal(422, code);
}

/** A device sends its own current time, and its clock may be slightly ahead of the server's. */
export const isInFuture = ({ now }: Health, instant: string): boolean =>
  Date.parse(instant) > Date.parse(now) + 2 * 60_000;

export function checkRevision(record: { revision: number }, expected: number): void {
  if (record.revision !== expected) throw new Refusal(409, 'This has changed in the meantime.');
}

export const todayOf = ({ now, zone }: Health): string => dayIn(now, zone);

/** The `:day` parameter of a path. */
export function dayOfPath(c: Request): string {
  const day = field.day.safeParse(c.req.param('day'));
  if (!day.success) throw new Refusal(422, 'This is not a day.');
  return day.data;
}
