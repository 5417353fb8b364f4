import { type ChatEvent, compareTexts } from '../records.ts';
import type { Turn } from '../reply/turns.ts';

export type LogEntry = Turn | ChatEvent;

/** If both have the same time, a turn comes before an event. */
export const logOf = (turns: readonly Turn[], events: readonly ChatEvent[]): LogEntry[] =>
  [...turns, ...events].sort((a, b) => compareTexts(a.created_at, b.created_at));

/** The id of an entry's element, for links to it. */
export function anchorOf(entry: LogEntry): string {
  if (!('role' in entry)) return `event-${entry.id}`;
  const run = entry.role === 'user' && entry.attachments?.scheduled_run;
  return run ? `scheduled-run-${run.id}` : `message-${entry.id}`;
}

/** The index of the entry that a URL's hash refers to, or -1. Any message of a turn means the turn. */
export function placeOfAnchor(entries: readonly LogEntry[], hash: string): number {
  if (!/^#(message|scheduled-run)-/.test(hash)) return -1;
  return entries.findIndex(
    (entry) =>
      `#${anchorOf(entry)}` === hash ||
      ('messages' in entry && entry.messages.some(({ id }) => `#message-${id}` === hash)),
  );
}

export function eventText({ kind, actor, detail }: ChatEvent): string {
  if (kind === 'model') return `Switched to ${detail.label}`;
  if (kind === 'followup') {
    const text = followUpTexts.get(detail.action) ?? 'Follow-up updated';
    return detail.action === 'saved' && detail.schedule ? `${text} · ${detail.schedule}` : text;
  }
  const who = actor === 'agent' ? 'Ostrel' : 'You';
  if (kind === 'moved') return `${who} moved this chat to ${detail.name}`;
  return `${who} ${kind === 'renamed' ? 'renamed' : 'changed'} this chat to ${detail.after ?? ''}`;
}

const followUpTexts = new Map<string | undefined, string>([
  ['pause', 'Follow-up paused'],
  ['resume', 'Follow-up resumed'],
  ['skip', 'Next follow-up run skipped'],
  ['retry', 'Follow-up retry queued'],
  ['deleted', 'Follow-up deleted'],
]);
