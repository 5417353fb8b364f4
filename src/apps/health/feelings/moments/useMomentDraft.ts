import { useRef, useState } from 'react';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { useReplaceMoment } from '../client.ts';
import type { FeelingMoment, MomentDraft } from '../records.ts';

export type MomentDrafting = ReturnType<typeof useMomentDraft>;

/** A moment being edited. It is built once, and each change sends the whole of it. */
export function useMomentDraft(moment: FeelingMoment) {
  const [body, setBody] = useState(() => draftOf(moment));
  const latest = useRef(body);
  const lastSent = useRef(body);
  const isHeld = useRef(false);
  const save = useReplaceMoment(moment.uuid);

  const update = (patch: Partial<MomentDraft>, { send = true, control = 'tags' } = {}) => {
    const next = { ...latest.current, ...patch };
    latest.current = next;
    setBody(next);
    if (!send || isHeld.current) return;
    lastSent.current = next;
    // Keys come faster than answers: sending each would keep the user waiting long after the last.
    const isOvertaken = () => control === 'note' && lastSent.current !== next;
    save.mutate({ body: next, control, isOvertaken });
  };

  useSaveOnLeaving(() => {
    if (latest.current !== lastSent.current) update({}, { control: 'note' });
    else if (save.isError) update({}, { control: save.variables.control });
  });

  return {
    body,
    save,
    update,
    /** The failure of the last save, if this control made it. */
    failureOf: (control: string) => (save.variables?.control === control ? save.error : null),
    levelValue: (uuid: string) =>
      body.level_values.find(({ level_uuid }) => level_uuid === uuid)?.value,
    setLevel(level_uuid: string, value: number) {
      const others = latest.current.level_values.filter((one) => one.level_uuid !== level_uuid);
      update(
        { level_values: [...others, { level_uuid, value }] },
        { control: `level-${level_uuid}` },
      );
    },
    changeTags: (change: (selected: string[]) => string[]) =>
      update({ tag_uuids: change(latest.current.tag_uuids) }),
    /** Nothing is saved while it is held: the moment is being removed. */
    hold(held: boolean) {
      isHeld.current = held;
    },
  };
}

const draftOf = ({ feeling, at, tags, note, level_points }: FeelingMoment): MomentDraft => ({
  feeling_uuid: feeling.uuid,
  at,
  tag_uuids: tags.map(({ uuid }) => uuid),
  note,
  level_values: level_points.map(({ details: { level_uuid, value } }) => ({ level_uuid, value })),
});
