/*
 * Builds the names and choices that a widget offers for chat projects. Until their data arrives,
 * both hooks work from empty lists; the choices also look up each project's tally of conversations
 * by its id.
 */
import type { WidgetChoice } from '#/ui/app/app.ts';
import { plural } from '#/ui/kit/plural.ts';
import { useChatConversations } from '../client.ts';
import { formatChatTitle } from '../records.ts';
import { ProjectIcon } from './ProjectIcon.tsx';
import { tallyByProject } from './records.ts';
import { useChatProjects } from './useChatProjects.ts';

export function useProjectWidgetNames() {
  return (useChatProjects().data ?? []).map(({ id, name }) => ({ id, name: `Chats in ${name}` }));
}

export function useProjectWidgetChoices(): WidgetChoice[] {
  const tallies = tallyByProject(useChatConversations().data ?? []);
  return (useChatProjects().data ?? []).map((project) => {
    const { kept = 0, open, latestKept } = tallies.get(project.id) ?? {};
    // A zero `open` and a missing `latestKept` are falsy, so the filter drops them together with
    // their separator.
    const parts = [
      plural(kept, 'chat'),
      open && `${open} open`,
      latestKept && formatChatTitle(latestKept),
    ];
    return {
      id: project.id,
      label: project.name,
      detail: parts.filter(Boolean).join(' · '),
      icon: <ProjectIcon project={project} />,
    };
  });
}
