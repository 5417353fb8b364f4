import { type ChatSession, compareTexts, isOpenChat } from '../records.ts';

/** A group of chats, with instructions to the assistant for all of them. */
export interface ChatProject extends ProjectFields {
  id: string;
  updated_at: string;
}

export interface ProjectFields {
  name: string;
  icon: string;
  /** An index into the palette, as text, or "neutral". */
  color: string;
  description: string;
  instructions: string;
}

export const pickProjectFields = ({
  name,
  icon,
  color,
  description,
  instructions,
}: ProjectFields): ProjectFields => ({ name, icon, color, description, instructions });

export const defaultProjectIcon = 'icon:folder';
export const longestInstructions = 12_000;

/** In a path, stands for the chats without a project. */
export const unfiled = 'unfiled';

export const projectPath = (id: string | null) =>
  `/chat/projects/${id === null ? unfiled : encodeURIComponent(id)}`;

/** The chats of one project, in numbers. */
export interface Tally {
  /** How many are not archived, and the latest of them. */
  kept: number;
  latestKept?: ChatSession;
  open: number;
  /** Of any of its chats, archived ones included. */
  updated_at: string;
}

/** By project id; null for the unfiled chats. */
export function tallyByProject(chats: readonly ChatSession[]): Map<string | null, Tally> {
  const tallies = new Map<string | null, Tally>();
  for (const chat of chats) {
    const tally = tallies.get(chat.project_id) ?? { kept: 0, open: 0, updated_at: '' };
    tallies.set(chat.project_id, tally);
    if (chat.updated_at > tally.updated_at) tally.updated_at = chat.updated_at;
    if (chat.status === 'archived') continue;
    tally.kept += 1;
    if (isOpenChat(chat)) tally.open += 1;
    if (chat.updated_at > (tally.latestKept?.updated_at ?? '')) tally.latestKept = chat;
  }
  return tallies;
}

export function byLatestChat(projects: readonly ChatProject[], tallies: Map<string | null, Tally>) {
  const latest = ({ id }: ChatProject) => tallies.get(id)?.updated_at ?? '';
  return [...projects].sort(
    (a, b) => compareTexts(latest(b), latest(a)) || compareTexts(b.updated_at, a.updated_at),
  );
}
