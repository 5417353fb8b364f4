/*
 * Turns chat records into what the history shows: paths, preview lines, groups by day and merged
 * search results. The functions keep no state and leave the arrays they are given unchanged.
 */
import { mondayOf } from '#/ui/dates/calendar.ts';
import { addDays, dayTimeToDate, labelText, toIsoDate } from '#/ui/dates/dates.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import type { ChatProject } from '../projects/records.ts';
import type { ChatSession } from '../records.ts';

export const canBeSettled = ({ status }: ChatSession) => status === 'waiting' || status === 'done';

export const chatPath = (id: string) => `/chat/${encodeURIComponent(id)}`;

/** The last words of a chat, without Markdown syntax. */
export function previewLine({ preview }: ChatSession): string {
  if (!preview?.text) return '';
  // Bold marks and backticks go wherever they are, but heading, quote and space characters only at
  // the start: "## A **bold** `word` #1" becomes "A bold word #1".
  const words = preview.text.replace(/\*\*|__|`/g, '').replace(/^[#>\s]+/, '');
  return preview.role === 'user' ? `You: ${words}` : words;
}

export interface ChatGroup {
  label: string;
  chats: ChatSession[];
}

/** Of chats in order, the newest first. */
export function groupChatsByDay(chats: readonly ChatSession[], now: number): ChatGroup[] {
  const today = toIsoDate(now);
  const monday = mondayOf(today);
  const midnight = (day: string) => dayTimeToDate(day, '00:00').getTime();
  const spans = [
    { label: 'Today', from: midnight(today) },
    { label: 'Yesterday', from: midnight(addDays(today, -1)) },
    { label: 'Earlier this week', from: midnight(monday) },
    { label: 'Last week', from: midnight(addDays(monday, -7)) },
  ];
  const labelOf = (time: number) => {
    // The first match wins, so the order of the spans matters. On a Monday, "Earlier this week"
    // starts at the same midnight as "Today" and is never reached, while Sunday is still
    // "Yesterday".
    const span = spans.find(({ from }) => time >= from);
    if (span) return span.label;
    const withYear = new Date(time).getFullYear() !== new Date(now).getFullYear();
    return labelText(undefined, time, { month: 'long', ...(withYear && { year: 'numeric' }) });
  };

  // An unreadable date parses to NaN, which `|| 0` turns into the start of the epoch, so the chat
  // still gets a month and year as its label.
  const groups = groupBy(chats, ({ updated_at }) => labelOf(Date.parse(updated_at) || 0));
  return [...groups].map(([label, chats]) => ({ label, chats }));
}

/** The server's results, and the listed chats whose title or project contains the text. */
export function searchResults(
  text: string,
  found: readonly ChatSession[],
  listed: readonly ChatSession[],
  projects: readonly ChatProject[],
): ChatSession[] {
  // An empty text is contained in every title, so it returns all listed chats.
  const query = text.trim().toLowerCase();
  const has = (words: string) => words.toLowerCase().includes(query);
  const named = new Set<unknown>(projects.filter(({ name }) => has(name)).map(({ id }) => id));
  const results = new Map(found.map((chat) => [chat.id, chat]));
  for (const chat of listed) {
    // The list is kept up to date, unlike the search results.
    if (results.has(chat.id) || has(chat.title) || named.has(chat.project_id)) {
      // Setting a key that the map already has replaces the record but keeps its position, so the
      // server's order stands and chats found only here follow at the end.
      results.set(chat.id, chat);
    }
  }
  return [...results.values()];
}
