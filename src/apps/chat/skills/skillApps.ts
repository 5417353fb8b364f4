import { MessageSquare } from 'lucide-react';
import type { AppEntry } from '#/ui/app/app.ts';
import type { ChatSkill } from './records.ts';

const chatEntry: AppEntry = { id: 'chat', label: 'Chat', path: '/chat', icon: MessageSquare };

/** The app that a skill belongs to; Chat if the skill names no known app. */
export function skillApp(appRegistry: readonly AppEntry[], id: string | undefined): AppEntry {
  return appRegistry.find((app) => app.id === id) ?? chatEntry;
}

export interface SkillGroup {
  id: string;
  label: string;
  skills: ChatSkill[];
}

/** In the order in which each app first occurs. */
export function groupSkillsByApp(
  appRegistry: readonly AppEntry[],
  skills: readonly ChatSkill[],
): SkillGroup[] {
  const groups = new Map<string, SkillGroup>();
  for (const skill of skills) {
    const { id, label } = skillApp(appRegistry, skill.app);
    const group = groups.get(id) ?? { id, label, skills: [] };
    group.skills.push(skill);
    groups.set(id, group);
  }
  return [...groups.values()];
}
