/*
 * Connects a skill's editor to the shared autosave: a save sends the old and the new text
 * together, remembers the version that the server answers with, then refreshes the skill.
 */
import { useRef, useState } from 'react';
import { useAutosave } from '#/ui/autosave/useAutosave.ts';
import { changeSkillText, useSkillRefresh } from './client.ts';
import type { ChatSkill, SkillText } from './records.ts';

/** A skill's text during one visit to its editor. All saves of a visit make one version. */
export function useSkillAutosave({ name, title, description, body }: ChatSkill) {
  const refresh = useSkillRefresh();
  const version = useRef<string>(undefined);
  const [hasSaved, setHasSaved] = useState(false);
  const autosave = useAutosave<SkillText, string>({
    record: name,
    what: `the skill “${title}”`,
    keptAs: `the skill ${name}`,
    value: { title, description, body },
    save: async (to, _name, from) => {
      // Undefined for the first save of a visit. Later saves pass the id from the last answer,
      // which keeps them in one version.
      const save = changeSkillText(name, version.current);
      const answer = await save({ from, to });
      version.current = answer.version_id;
      setHasSaved(true);
      await refresh(name);
    },
    textOf: (draft) => [draft.title, draft.description, draft.body].join('\n\n'),
  });
  return { ...autosave, hasSaved };
}
