import { type KeyboardEvent, useId, useState } from 'react';
import { useApps } from '#/ui/app/knownApps.ts';
import type { ChatSkill } from '../skills/records.ts';
import { groupSkillsByApp } from '../skills/skillApps.ts';

export type SkillTypeahead = ReturnType<typeof useSkillTypeahead>;

/** Offers the skills that match a text beginning with "/". */
export function useSkillTypeahead(
  text: string,
  enabled: boolean,
  skills: readonly ChatSkill[],
  pick: (skill: ChatSkill) => void,
) {
  const id = useId();
  const { appRegistry } = useApps();
  const fresh = { text, index: 0, dismissed: false };
  const [state, setState] = useState(fresh);
  if (state.text !== text) setState(fresh);

  const open = enabled && text.startsWith('/') && !text.includes('\n') && !state.dismissed;
  const query = text.slice(1).toLowerCase();
  const matches = ({ title, description }: ChatSkill) =>
    `${title} ${description}`.toLowerCase().includes(query);
  const groups = open ? groupSkillsByApp(appRegistry, skills.filter(matches)) : [];
  const offered = groups.flatMap((group) => group.skills);
  const index = Math.min(state.index, offered.length - 1);
  const active = offered[index];
  const optionId = (skill: ChatSkill) => `${id}-${skill.name}`;

  function actOn({ key, shiftKey }: KeyboardEvent): boolean {
    if (key === 'Escape') setState({ ...state, dismissed: true });
    else if (key === 'ArrowDown' || key === 'ArrowUp') {
      const step = key === 'ArrowDown' ? 1 : offered.length - 1;
      if (active) setState({ ...state, index: (index + step) % offered.length });
    } else if (key === 'Enter' && !shiftKey && active) pick(active);
    else return false;
    return true;
  }

  return {
    id,
    open,
    groups,
    active,
    optionId,
    pick,
    /** Returns whether the picker has handled the key. */
    onKeyDown(event: KeyboardEvent): boolean {
      const used = open && actOn(event);
      if (used) event.preventDefault();
      return used;
    },
    /** The ARIA attributes of the text box. */
    boxProps: {
      'aria-autocomplete': 'list',
      ...(open && { role: 'combobox', 'aria-expanded': true, 'aria-controls': id }),
      'aria-activedescendant': active && optionId(active),
    } as const,
  };
}
