import { useEffect, useRef, useState } from 'react';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useHealthMutation } from '../../client.ts';
import type { FeelingDay, LevelPicture } from '../records.ts';
import { draftFromLines, type LevelDraft } from './levelDraft.ts';
import { type DrawnLevel, saveDrawnLevel, stretchSaver } from './stretchSaver.ts';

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
  const [saveStretches] = useState(() => stretchSaver(day.date, level.uuid, lines));
  const [busy, setBusy] = useState(false);
  const latest = useRef(history);
  const running = useRef<Promise<boolean>>(undefined);
  const request = ({ draft }: DrawnLevel) => saveStretches(draft, lines);
  const save = useHealthMutation(Object.assign(request, { waits: saveDrawnLevel.waits }), {
    scope: `drawn-level-${level.uuid}`,
    failedAfterLeaving: () => ({ message: `Could not save the drawing of ${level.name}.` }),
  });

  const isWaiting = save.isPending && save.failureCount > 0;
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
    const saving = save.mutateAsync({ date: day.date, level_uuid: level.uuid, draft, lines });
    const stored = await Promise.race([saving, waits]).catch(() => null);
    // A write that waits for the network is kept on this device, so the user can leave.
    if (stored === 'waits') show({ draft: { ...draft, touched: [], drawings: [] }, earlier: [] });
    else if (stored) show({ draft: draftFromLines(stored), earlier: [] });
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
