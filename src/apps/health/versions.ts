import { ApiError } from '#/api/ApiError.ts';
import { isAlike } from '#/api/recognition.ts';
import { askOnce, attempt, type Memory } from '#/api/senders.ts';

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

/** The newest version of each record that this window has changed. */
const changed = new Map<string, Versioned>();

/**
 * Changes a record that the server only changes for who has seen its newest version. Of several changes in
 * a row, each builds on the last. What was changed elsewhere since is only replaced if the user asks again.
 */
export async function changeVersion<Version extends Versioned>(
  { url, from, to, read, changeOf = () => to }: VersionChange<Version>,
  memory: Memory,
): Promise<Version> {
  const { tried } = memory;
  const send = async (version: Version): Promise<Version> => {
    const change = changeOf(version);
    if (!change) return version;
    const data = { expected_revision: version.revision, ...change };
    const answer = await attempt<Version>(memory, { url, method: 'PATCH', data });
    if (answer) changed.set(from.uuid, answer);
    return answer;
  };
  const last = changed.get(from.uuid) as Version | undefined;
  let version = last && last.revision > from.revision ? last : from;
  if (tried) {
    const now = await read();
    const isFromElsewhere = Object.entries(to).some(([field, value]) => {
      const [before, current] = [from[field as keyof Version], now[field as keyof Version]];
      return !isAlike(current, before) && !isAlike(current, value);
    });
    if (!isFromElsewhere) version = now;
  }
  try {
    return await send(version);
  } catch (failure) {
    const isOld = failure instanceof ApiError && failure.status === 409;
    if (!isOld) throw failure;
    askOnce(memory, failure);
    return send(await read());
  }
}
