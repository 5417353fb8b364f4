import { useState } from 'react';
import type { FailingWrite } from '#/api/failureView.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { useChangeWhy } from '../client.ts';
import { type FeelingMoment, type MomentWhy, whyOf } from '../records.ts';

export type MomentDrafting = ReturnType<typeof useMomentDraft>;

/** The draft of a moment's tags, note and levels, which saves itself. */
export function useMomentDraft(moment: FeelingMoment) {
  const save = useChangeWhy(moment);
  const { text: draft, change, saveNow, handlers } = useSelfSaving(whyOf(moment), save);
  /** What made the last change, so that a failure can be shown beside it. */
  const [control, setControl] = useState('tags');
  const set = (by: string, part: Partial<MomentWhy>) => {
    setControl(by);
    change({ ...draft, ...part });
    if (by !== 'note') void saveNow();
  };
  return {
    draft,
    save,
    /** The failure of the last save, if this control made it. */
    failureOf: (by: string): FailingWrite | [] => (by === control ? save : []),
    setLevel: (uuid: string, value: number) =>
      set(`level-${uuid}`, { levels: { ...draft.levels, [uuid]: value } }),
    /** Also for a change that comes later, when a tag was created. */
    changeTags: useStableCallback((changeOf: (selected: string[]) => string[]) =>
      set('tags', { tag_uuids: changeOf(draft.tag_uuids) }),
    ),
    /** Props for the text area of the note. */
    note: {
      ...handlers,
      value: draft.note ?? '',
      onChange: (note: string) => set('note', { note: note || null }),
    },
  };
}
