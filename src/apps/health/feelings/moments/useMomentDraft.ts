import { useRef } from 'react';
import type { FailingWrite } from '#/api/failureView.ts';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useUnsavedChanges } from '../../useUnsavedChanges.ts';
import { saveWhy, useWriteWhy, type WhyEdit } from '../client.ts';
import { type FeelingMoment, type MomentWhy, whyOf } from '../records.ts';

export type MomentDrafting = ReturnType<typeof useMomentDraft>;

interface WhySave extends WhyEdit {
  /** What made the change, so that a failure can be shown beside it. */
  control: string;
  hasNews: boolean;
}

/** The draft of a moment's tags, note and levels. */
export function useMomentDraft(moment: FeelingMoment) {
  const changes = useUnsavedChanges(whyOf(moment));
  const save = useWriteWhy(
    moment,
    async ({ hasNews }: WhySave) => {
      // Typing is faster than the answers: the previous save may have sent this change already.
      if (hasNews && !changes.isAnyUnsaved()) return;
      await changes.save((edit) => saveWhy({ moment, ...edit }));
    },
    () => changes.current().note ?? undefined,
  );
  const isHeld = useRef(false);

  const update = (why: Partial<MomentWhy>, { send = true, control = 'tags' } = {}) => {
    changes.change(why);
    if (send && !isHeld.current) {
      const sent = { moment, ...changes.unsaved(), control, hasNews: changes.isAnyUnsaved() };
      save.mutate(sent, { onSuccess: changes.follow });
    }
  };
  useSaveOnLeaving(() => {
    if (changes.isAnyUnsaved()) update({}, { control: save.variables?.control ?? 'note' });
  });

  return {
    draft: changes.draft,
    save,
    update,
    /** The failure of the last save, if this control made it. */
    failureOf: (control: string): FailingWrite => ({
      error: save.variables?.control === control ? save.error : null,
      failureView: save.failureView,
    }),
    setLevel: (uuid: string, value: number) =>
      update(
        { levels: { ...changes.current().levels, [uuid]: value } },
        { control: `level-${uuid}` },
      ),
    changeTags: (change: (selected: string[]) => string[]) =>
      update({ tag_uuids: change(changes.current().tag_uuids) }),
    /** Pauses saving while the moment is being removed. */
    hold(held: boolean) {
      isHeld.current = held;
    },
  };
}
