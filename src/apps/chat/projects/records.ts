/** Groups chats, and gives the assistant instructions for all of them. */
export interface ChatProject extends ProjectFields {
  id: string;
  updated_at: string;
}

export interface ProjectFields {
  name: string;
  icon: string;
  /** A place in the palette as text, or "neutral". */
  color: string;
  description: string;
  instructions: string;
}

export const defaultProjectIcon = 'icon:folder';
export const longestInstructions = 12_000;

/** Stands in a path for the chats without a project. */
export const unfiled = 'unfiled';

export const projectPath = (id: string | null) =>
  `/chat/projects/${id === null ? unfiled : encodeURIComponent(id)}`;
