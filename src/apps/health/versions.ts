import { ApiError } from '#/api/ApiError.ts';
import { isSame } from '#/api/isSame.ts';
import { isAlike } from '#/api/recognition.ts';
import { askOnce, attempt, lastSeen, leftOf, type Memory } from '#/api/senders.ts';

/** A record with a revision, which grows with every change. */
interface Versioned {
  uuid: string;
  revision: number;
}

export interface VersionChange<Version> {
  url: string;
  /** The version that the user saw, and the fields that they changed. */
  from: Version;
  to: object;
  read: () => Promise<Version>;
  /** What is sent, if it isn't `to`; undefined if the record has it already. */
  changeOf?: (version: Version) => object | undefined;
}

/**
 * Changes a record that the server only changes for who has seen its newest version: the one that the user
 * saw, or what their own last save has made of it. What was changed elsewhere since is only replaced if the
 * user asks again.
 */
export async function changeVersion<Version extends Versioned>(
  { url, from, to, read, changeOf = (_version) => leftOf(to, memory) }: VersionChange<Version>,
  memory: Memory,
): Promise<Version> {
  const send = async (version: Version): Promise<Version> => {
    const change = changeOf(version);
    const hasArrived = memory.isFurther && isSame({ ...version, ...change }, version);
    if (!change || hasArrived) return version;
    const data = { expected_revision: version.revision, ...change };
    // Not every answer has the record, and the next change needs its revision.
    const answer = await attempt<Version>(memory, { url, method: 'PATCH', data });
    return answer ?? read().catch(() => answer);
  };
  const seen = lastSeen(from, memory);
  const isChangedElsewhere = (now: Version) =>
    Object.entries(leftOf(to, memory) ?? {}).some(([field, value]) => {
      const [before, current] = [seen[field as keyof Version], now[field as keyof Version]];
      return !isAlike(current, before) && !isAlike(current, value);
    });
  // One that was just added is shown before its revision is known.
  const now = memory.isFurther || seen.revision === 0 ? await read() : seen;
  try {
    return await send(isChangedElsewhere(now) ? seen : now);
  } catch (failure) {
    const isOld = failure instanceof ApiError && failure.status === 409;
    if (!isOld) throw failure;
    askOnce(memory, failure);
    return send(await read());
  }
}
