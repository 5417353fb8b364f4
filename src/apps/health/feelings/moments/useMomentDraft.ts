import { useState } from 'react';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { useChangeWhy, useTagMoment } from '../client.ts';
import { type FeelingMoment, type MomentWhy, whyOf } from '../records.ts';

export type MomentDrafting = ReturnType<typeof useMomentDraft>;

/** The draft of a moment's tags, note and levels, which saves itself. */
export function useMomentDraft(moment: FeelingMoment, isBeingRemoved = false) {
  const save = useChangeWhy(moment);
  const { text: draft, change, saveNow, handlers } = useSelfSaving(whyOf(moment), save);
  const [control, setControl] = useState('tags');
  const set = (by: string, part: Partial<MomentWhy>) => {
    setControl(by);
    change({ ...draft, ...part });
  };
  const setAndSave = (by: string, part: Partial<MomentWhy>) => {
    if (isBeingRemoved) return;
    set(by, part);
    void saveNow();
  };
  const setTags = (tag_uuids: string[]) => setAndSave('tags', { tag_uuids });
  // While one is typing a note, the draft doesn't follow the record.
  const creatingTag = useTagMoment(moment, (uuid) =>
    setTags([...new Set([...draft.tag_uuids, uuid])]),
  );
  return {
    draft,
    save,
    /** Adds a tag to the set-up, and to the moment. */
    creatingTag,
    setTags,
    /** What made the last change, so that a failure can be shown beside it. */
    control,
    setLevel: (uuid: string, value: number) =>
      setAndSave(`level-${uuid}`, { levels: { ...draft.levels, [uuid]: value } }),
    /** Props for the text area of the note. */
    note: {
      ...handlers,
      rows: 3,
      'aria-label': 'Note on this moment',
      placeholder: 'Add a note',
      maxLength: 2000,
      value: draft.note ?? '',
      onChange: (note: string) => set('note', { note: note || null }),
    },
  };
}
