/*
 * Sends a drawn level to the server: first its drawings, then the deletion of the lines it
 * replaces, then the new stretches. The plan is made against lines fetched at the start of the
 * job, not those the draft began with. Steps of time name what a drawing sets, which lets a job
 * leave out those that were drawn over since.
 */
import { apiRequest } from '#/api/apiRequest.ts';
import { requestDeletion } from '#/api/appData.ts';
import { isLeftAlone, type Memory, sender, setting } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { healthUrl, healthUrlInZone, inZone, sendHealth } from '../../client.ts';
import { getFeelingsDay } from '../client.ts';
import { type LevelLine, type LevelStretch, pictureOf } from '../records.ts';
import { drawingsOf, type LevelDraft, planStretchSave } from './levelDraft.ts';
import { minute, writePoint } from './points.ts';

export interface DrawnLevel {
  date: string;
  level_uuid: string;
  draft: LevelDraft;
  /** The lines stored when it was drawn. */
  lines: readonly LevelLine[];
}

/** What a drawing sets is named in steps of ten minutes. */
const step = 10 * minute;

const stepsOf = ({ touched }: LevelDraft) =>
  touched.flatMap(({ from, to }) => {
    // Both ends count: minutes 12 to 27 give the steps 1 and 2.
    const first = Math.floor(from / step);
    return Array.from({ length: Math.floor(to / step) - first + 1 }, (_, index) => first + index);
  });

/** The draft without what was drawn over it since. */
function leftOfDraft(draft: LevelDraft, memory: Memory): LevelDraft | undefined {
  const steps = stepsOf(draft);
  const left = steps.filter((one) => !isLeftAlone(memory, `${one}`));
  // Undefined tells the caller that the whole draft still holds, with its exact spans instead of
  // full steps.
  if (left.length === steps.length) return undefined;
  return { ...draft, touched: left.map((one) => ({ from: one * step, to: (one + 1) * step })) };
}

/** Resolves to the lines stored by then. */
export const saveDrawnLevel = (drawn: DrawnLevel) =>
  setting(sendDrawnLevel(drawn), stepsOf(drawn.draft).map(String));

const sendDrawnLevel = sender(
  'feelings/draw-level',
  async ({ date, level_uuid, draft, lines: known }: DrawnLevel, memory, once) => {
    // An earlier attempt may have got halfway, or another device may have drawn here.
    const stored = pictureOf(await getFeelingsDay(date), level_uuid)?.lines ?? [];
    // The index is part of the key given to `once`, so the drawings must come in the same order in
    // every attempt.
    for (const [index, { input, samples }] of drawingsOf(draft).entries()) {
      const points = samples.map((sample) => ({ ...writePoint(sample), ms: sample.ms }));
      const drawing = { date, level_uuid, input, samples: points };
      const url = healthUrlInZone('/feelings/drawings');
      await once(`drawing ${index}`, () => apiRequest({ url, method: 'POST', data: drawing }));
    }
    const left = leftOfDraft(draft, memory);
    // Passing `known` replaces a touched line over its full length even if an earlier attempt has
    // already deleted it. A draft that was partly drawn over is planned against the stored lines
    // alone.
    const plan = left ? planStretchSave(left, stored) : planStretchSave(draft, stored, known);
    for (const { uuid } of plan.remove)
      await requestDeletion(healthUrl(serverPath`/feelings/stretches/${uuid}`));
    // Comparing by identity works because `plan.remove` holds objects from this same array.
    const lines = stored.filter((line) => !plan.remove.includes(line));
    for (const { points, arrived } of plan.save) {
      const body = { date, level_uuid, points: points.map(writePoint), arrived };
      const path = '/feelings/stretches';
      const made = await sendHealth<{ stretch: LevelStretch }>('POST', path, body, inZone());
      lines.push(made.stretch);
    }
    return lines;
  },
  ({ date, level_uuid }) => `drawing of ${level_uuid} on ${date}`,
);
