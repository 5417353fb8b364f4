/*
 * Keeps the draft of a drawing with its undo history, and saves it when the user leaves. `commit`
 * puts the old draft on the history, `undo` takes it back, and `leave` sends the current one.
 * Draft, history and the lines it began from sit in one state object, so they change together.
 */
import { useState } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useHealthSave } from '../../client.ts';
import type { FeelingDay, LevelLine, LevelPicture } from '../records.ts';
import { draftFromLines, type LevelDraft } from './levelDraft.ts';
import { saveDrawnLevel } from './stretchSaver.ts';

const startFrom = (lines: readonly LevelLine[]) => ({
  draft: draftFromLines(lines),
  earlier: [] as readonly LevelDraft[],
  lines,
});

/** The draft of one level's day. Only a successful save rebuilds it from what is stored. */
export function useDrawDraft(day: FeelingDay, { level, lines }: LevelPicture) {
  const [drawing, show] = useState(() => startFrom(lines));
  const { draft, earlier } = drawing;
  const save = useHealthSave(saveDrawnLevel, {
    ifFailed: `Could not save the drawing of ${level.name}.`,
    onSaved: (sent, stored) => {
      // Compared by identity: what was stored replaces the draft only if that is the very one that
      // was sent.
      if (sent.draft === draft) show(startFrom(stored));
    },
  });

  /** Goes on as soon as everything that was drawn is saved. */
  function leave(way?: () => void) {
    // Leaving again while this same draft is being saved doesn't send it twice.
    const isSent = save.isPending && save.variables.draft === draft;
    if (isSent) return;
    if (draft.touched.length === 0) return way?.();
    const sent = { date: day.date, level_uuid: level.uuid, draft, lines: drawing.lines };
    save.mutate(sent, (stored) => {
      // With no stored result to rebuild from, the drawing stays but loses its marks of change, so
      // the next `leave` goes straight on.
      const safe = { ...draft, touched: [], drawings: [] };
      if (!stored) show({ ...drawing, draft: safe, earlier: [] });
      way?.();
    });
  }
  useSaveOnLeaving(leave);

  return {
    draft,
    changed: draft.touched.length > 0,
    canUndo: earlier.length > 0,
    busy: useIsBusy(save),
    save,
    leave,
    commit(next: LevelDraft) {
      // The same object back means that nothing changed, and adds no undo step.
      if (next !== draft) show({ ...drawing, draft: next, earlier: [...earlier, draft] });
    },
    undo() {
      const before = earlier.at(-1);
      if (before) show({ ...drawing, draft: before, earlier: earlier.slice(0, -1) });
    },
  };
}
