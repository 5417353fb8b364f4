import { useEffect, useRef, useState } from 'react';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useHealthSave } from '../../client.ts';
import type { FeelingDay, LevelLine, LevelPicture } from '../records.ts';
import { draftFromLines, type LevelDraft } from './levelDraft.ts';
import { saveDrawnLevel } from './stretchSaver.ts';

interface History {
  draft: LevelDraft;
  earlier: readonly LevelDraft[];
}

/** The draft of one level's day. Only a successful save rebuilds it from what is stored. */
export function useDrawDraft(day: FeelingDay, { level, lines }: LevelPicture) {
  const [history, setHistory] = useState<History>(() => ({
    draft: draftFromLines(lines),
    earlier: [],
  }));
  const known = useRef<readonly LevelLine[]>(lines);
  const [busy, setBusy] = useState(false);
  const latest = useRef(history);
  const running = useRef<Promise<boolean>>(undefined);
  const save = useHealthSave(saveDrawnLevel, {
    ifFailed: `Could not save the drawing of ${level.name}.`,
  });

  const isWaiting = save.isPending && save.lastSave?.state.isPaused === true;
  const onWaiting = useRef(() => {});
  useEffect(() => {
    if (isWaiting) onWaiting.current();
  }, [isWaiting]);

  function show(next: History) {
    latest.current = next;
    setHistory(next);
  }

  async function run(): Promise<boolean> {
    setBusy(true);
    const { draft } = latest.current;
    const waits = new Promise<'waits'>((resolve) => {
      onWaiting.current = () => resolve('waits');
    });
    const drawn = { date: day.date, level_uuid: level.uuid, draft, lines: known.current };
    const stored = await Promise.race([save.mutateAsync(drawn), waits]).catch(() => null);
    // A save that waits for the network is kept on this device, so the user can leave.
    if (stored === 'waits') show({ draft: { ...draft, touched: [], drawings: [] }, earlier: [] });
    else if (stored) {
      known.current = stored;
      show({ draft: draftFromLines(stored), earlier: [] });
    }
    running.current = undefined;
    setBusy(false);
    return stored !== null;
  }

  /** Resolves to whether everything that was drawn is saved. */
  async function persist(): Promise<boolean> {
    if (latest.current.draft.touched.length === 0) return true;
    running.current ??= run();
    return running.current;
  }

  useSaveOnLeaving(persist);

  return {
    draft: history.draft,
    changed: history.draft.touched.length > 0,
    canUndo: history.earlier.length > 0,
    busy,
    save,
    persist,
    commit(next: LevelDraft) {
      const { draft, earlier } = latest.current;
      if (!running.current && next !== draft) show({ draft: next, earlier: [...earlier, draft] });
    },
    undo() {
      const { earlier } = latest.current;
      const draft = earlier.at(-1);
      if (!running.current && draft) show({ draft, earlier: earlier.slice(0, -1) });
    },
  };
}
