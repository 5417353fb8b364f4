import { keptWrite } from '#/api/keptWrites.ts';
import {
  createLevelStretch,
  deleteLevelStretch,
  getFeelingsDay,
  postLevelDrawing,
} from '../client.ts';
import { type LevelLine, pictureOf } from '../records.ts';
import { drawingsOf, type LevelDraft, planStretchSave } from './levelDraft.ts';
import { writePoint } from './points.ts';

export interface DrawnLevel {
  date: string;
  level_uuid: string;
  draft: LevelDraft;
  /** The lines stored when it was drawn. */
  lines: readonly LevelLine[];
}

/** After a restart it is unknown how far the first attempt got, so it counts as failed. */
export const saveDrawnLevel = keptWrite(
  'feelings/drawn-level',
  ({ date, level_uuid, draft, lines }: DrawnLevel) =>
    stretchSaver(date, level_uuid, lines, true)(draft, lines),
);

/**
 * Returns a function that saves drafts of one level's day and resolves to the lines stored by then. A
 * save is several requests, and can fail halfway: the next one then checks what the server has, and sends
 * no drawing twice.
 */
export function stretchSaver(
  date: string,
  level_uuid: string,
  first: readonly LevelLine[],
  hasFailedBefore = false,
) {
  let known = first;
  let hasFailed = hasFailedBefore;
  const sent = new Set<string>();

  async function send(draft: LevelDraft, given: readonly LevelLine[]): Promise<LevelLine[]> {
    const stored = hasFailed
      ? (pictureOf(await getFeelingsDay(date), level_uuid)?.lines ?? [])
      : given;
    const plan = planStretchSave(draft, stored, known);
    for (const drawing of drawingsOf(draft)) {
      const content = JSON.stringify(drawing);
      if (sent.has(content)) continue;
      const samples = drawing.samples.map((sample) => ({ ...writePoint(sample), ms: sample.ms }));
      await postLevelDrawing({ date, level_uuid, input: drawing.input, samples });
      sent.add(content);
    }
    for (const { uuid } of plan.remove) await deleteLevelStretch(uuid);
    const lines = stored.filter((line) => !plan.remove.includes(line));
    for (const { points, arrived } of plan.save) {
      const body = { date, level_uuid, points: points.map(writePoint), arrived };
      lines.push((await createLevelStretch(body)).stretch);
    }
    return lines;
  }

  return async (draft: LevelDraft, given: readonly LevelLine[]): Promise<readonly LevelLine[]> => {
    try {
      known = await send(draft, given);
    } catch (failure) {
      hasFailed = true;
      throw failure;
    }
    hasFailed = false;
    sent.clear();
    return known;
  };
}
