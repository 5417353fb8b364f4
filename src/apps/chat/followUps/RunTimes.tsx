/*
 * Lists run times in the given zone, or nothing for an empty list; the time is the key, so the
 * entries must be distinct.
 */
import parts from './parts.module.css';
import { formatDateTimeInZone } from './records.ts';

export function RunTimes({ times, zone }: { times: readonly string[]; zone: string }) {
  if (!times.length) return null;
  return (
    <ol className={parts.times}>
      {times.map((time) => (
        <li key={time}>{formatDateTimeInZone(time, zone)}</li>
      ))}
    </ol>
  );
}
