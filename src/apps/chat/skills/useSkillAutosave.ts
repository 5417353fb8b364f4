import { useRef, useState } from 'react';
import { useAutosave } from '#/ui/autosave/useAutosave.ts';
import { changeSkillText, useSkillRefresh } from './client.ts';
import type { ChatSkill, SkillText } from './records.ts';

/** The text of a skill through one visit to its editor, all of whose saves make one version. */
export function useSkillAutosave({ name, title, description, body }: ChatSkill) {
  const refresh = useSkillRefresh();
  const version = useRef<string>(undefined);
  /** The text before the changes that are not saved yet. */
  const before = useRef<SkillText>({ title, description, body });
  const [hasSaved, setHasSaved] = useState(false);
  const autosave = useAutosave<SkillText, string>({
    record: name,
    what: `the skill “${title}”`,
    value: { title, description, body },
    save: async (draft) => {
      const save = changeSkillText(name, version.current);
      const answer = await save({ from: before.current, to: draft });
      before.current = draft;
      version.current = answer.version_id;
      setHasSaved(true);
      await refresh(name);
    },
    textOf: (draft) => [draft.title, draft.description, draft.body].join('\n\n'),
  });
  const update = (draft: SkillText) => {
    if (/^(untouched|saved)$/.test(autosave.status)) before.current = autosave.draft;
    autosave.update(draft);
  };
  return { ...autosave, update, hasSaved };
}
