import { type DragEvent, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { useFileDrop } from '#/ui/files/useFileDrop.ts';
import { useImportSkill } from './client.ts';
import { readSkillDrop } from './readSkillDrop.ts';

/** Saves a SKILL.md, or a folder with one, that is dropped on the element with the `handlers`. */
export function useSkillDropImport(enabled: boolean) {
  const save = useImportSkill();
  const isBusy = useIsBusy(save);
  const [saved, setSaved] = useState('');
  const failure = useFailureText(save, 'Could not save this skill.');
  // The `files` of a drop don't include those in a folder, so read its entries.
  const { isOver, handlers } = useFileDrop(() => {}, enabled);
  const onDrop = (event: DragEvent) => {
    handlers.onDrop(event);
    if (!enabled || !event.dataTransfer.types.includes('Files')) return;
    event.preventDefault();
    if (isBusy) return;
    save.mutateForAnswer(readSkillDrop(event.dataTransfer), ({ skill, left_out }) =>
      setSaved(`Saved ${skill.title}.${leftOutText(left_out)}`),
    );
  };

  const result = save.isPending ? 'Saving skill…' : (failure ?? saved);
  return { isOver, handlers: { ...handlers, onDrop }, result, failed: failure !== undefined };
}

function leftOutText(count: number): string {
  if (!count) return '';
  return ` ${count} other ${count === 1 ? 'file was' : 'files were'} left out: skills hold text only.`;
}
