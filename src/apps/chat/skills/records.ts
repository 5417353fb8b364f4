import { labelText, toIsoDate } from '#/ui/dates/dates.ts';
import { capitalised } from '#/ui/kit/texts.ts';

/** Instructions that the assistant loads when a request matches them. */
export interface ChatSkill {
  /** Lower-case words joined by hyphens. Identifies the skill in every path. */
  name: string;
  title: string;
  /** When chat should use it. */
  description: string;
  body: string;
  /** The id of its app. Any other value means Chat. */
  app: string;
  /** Shipped by the server, the user's own, or the user's edited copy of a shipped one. */
  source: 'ostrel' | 'yours' | 'override';
  /** "chat" for one that was created in a chat. */
  author: string;
  added_at: string;
  updated_at: string;
  last_used_at?: string | null;
  /** In the last eight weeks. */
  total_uses: number;
  /** Eight weeks, this one last. */
  weekly_counts: number[];
  has_ostrel_update: boolean;
}

/** The fields that the editor changes. */
export type SkillText = Pick<ChatSkill, 'title' | 'description' | 'body'>;

export const textOfSkill = ({ title, description, body }: ChatSkill): SkillText => ({
  title,
  description,
  body,
});

export interface SkillVersion {
  id: string;
  /** "ostrel" for a shipped text, anything else for the user's. */
  owner: string;
  date: string;
  is_active: boolean;
  /** The shipped text that the override is based on. */
  is_base: boolean;
  /** A newer shipped text to be reviewed. */
  is_new: boolean;
  change_note: string | null;
}

/** A newer shipped text of a skill that the user overrides. */
export interface SkillChange {
  ostrel: { id: string; date: string; body: string };
  base: { date: string; body: string };
  override: { id: string; date: string; body: string };
  /** The override with the change merged in, or null if the server could not merge them. */
  merged: string | null;
  change_note: string | null;
}

export type SkillChangeChoice = 'add' | 'keep' | 'remove';

/** One page of uses. The totals are the same on every page. */
export interface SkillUses {
  total_uses: number;
  items_saved: number;
  saved_kind: string;
  override_uses: number | null;
  weekly_counts: number[];
  first_week: string;
  /** When the override began, in weeks since the start of the oldest one. */
  override_week: number | null;
  uses: SkillUse[];
  next_page?: number | null;
}

export interface SkillUse {
  id: string;
  session_id: string;
  message_id: string;
  chat_title: string;
  created_at: string;
  items: { kind: string; href: string; title: string }[];
  version_label: string;
}

export function skillPath(name: string, screen?: 'edit' | 'compare' | 'change' | 'uses'): string {
  return `/chat/skills/${encodeURIComponent(name)}${screen ? `/${screen}` : ''}`;
}

/** "3 Feb" */
export function formatDayMonth(instant: string | null | undefined, utc = false): string {
  if (!instant || Number.isNaN(Date.parse(instant))) return '';
  const moment = utc ? toIsoDate(instant, 'UTC') : instant;
  return labelText('en-GB', moment, { day: 'numeric', month: 'short' });
}

export function dayOrToday(instant: string | null | undefined): string {
  const day = formatDayMonth(instant);
  return instant && day && toIsoDate(instant) === toIsoDate() ? 'today' : day;
}

export function ownSkillCaption({ author, updated_at, added_at }: ChatSkill): string {
  return author === 'chat'
    ? `Yours · made in chat ${dayOrToday(updated_at)}`
    : `Yours · added ${dayOrToday(added_at)}`;
}

export function trimUseWhen(description: string): string {
  return description.replace(/^use (it |this skill )?when\b\s*/i, '');
}

export function skillDescriptionText(description: string): string {
  const text = trimUseWhen(description);
  return capitalised(text);
}

/** The word for this number of saved items of a kind. */
export function savedKindLabel(kind: string, count: number): string {
  const one =
    kind === 'job' ? 'role' : kind === 'job_company' ? 'company' : kind.replaceAll('_', ' ');
  return count === 1 ? one : `${one.replace(/y$/, 'ie').replace(/ch$/, 'che')}s`;
}

/** Whose text chat uses at present. */
export function sourceWords(source: ChatSkill['source'] | undefined): string {
  return source === 'override' ? 'Your override' : source === 'yours' ? 'Yours' : "Ostrel's";
}

export function ownerWords(version: SkillVersion, skill: ChatSkill | undefined): string {
  if (version.owner === 'ostrel') return "Ostrel's";
  return skill?.source === 'yours' ? 'Yours' : 'Your override';
}

/** What a version's row shows after its date. */
export function versionNote(version: SkillVersion): string {
  if (version.is_active) return 'chat uses this one';
  if (version.is_new && version.change_note) return version.change_note;
  if (version.is_base) return 'the one you edited';
  return version.change_note || 'Saved text';
}
