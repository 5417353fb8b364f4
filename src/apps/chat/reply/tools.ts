/*
 * Works out from a tool call's name, input and output how to present it: its icon, its summary in
 * one line, whether it changed records and which skill it read. Names are matched against sets and
 * patterns, and JSON is parsed on demand, with no state kept between calls. To recognise a skill,
 * a path is first normalised to one absolute form and only then compared with the skill folder, so
 * different spellings of one file give the same result.
 */
import {
  BookOpen,
  FilePen,
  FileText,
  FolderSearch,
  Globe,
  History,
  type LucideIcon,
  Pencil,
  Plus,
  Search,
  Terminal,
  Trash2,
  Wrench,
} from 'lucide-react';
import { parseHttpUrl } from '#/platform/addresses.ts';
import type { ChatToolStep } from '../records.ts';
import { isText, parseJsonObject, parseToolData } from './toolOutput.ts';

const fileTools = new Set(['read', 'write', 'edit', 'ls', 'grep', 'find']);

export const usesMonospaceOutput = (name: string) => name === 'bash' || fileTools.has(name);

/** The name without the prefix of the tool server that offers it. */
export const bareToolName = (name: string) => name.replace(/^.*__/s, '');

export const toolIcon = (name: string): LucideIcon =>
  icons.find(([names]) => names.test(name))?.[1] ?? Wrench;

/**
 * The first match wins, so "read_page" must come before the general "read_", and previous chats
 * before "search_". Apart from the one for previous chats, the patterns are anchored at the start,
 * so "apps__save_job" with its prefix gets the wrench.
 */
const icons: [names: RegExp, icon: LucideIcon][] = [
  [/^bash$/, Terminal],
  [/^read$/, FileText],
  [/^(write|edit)$/, FilePen],
  [/^(ls|grep|find)$/, FolderSearch],
  [/^read_page$/, Globe],
  [/previous_chat/, History],
  [/^(web_search$|search_)/, Search],
  [/^(update|edit|refresh)_/, Pencil],
  [/^(create|save|record|add|log)_/, Plus],
  [/^delete_/, Trash2],
  [/^((read|list|get)_|watch_calendar$)/, BookOpen],
];

/** Whether the tool writes to an app. */
export const isSavingTool = ({ name }: ChatToolStep) => savingVerb.test(name);

/**
 * The verb must begin the name or follow "__", and an underscore must come after it: "add_stock"
 * and "apps__save_job" match, "resave_job" and the file tool "write" don't.
 */
const savingVerb =
  /(^|__)(share|save|update|create|add|mark|move|record|log|set|shelve|delete|remove|change|link|refresh)_/;

/** Includes the few writing tools whose names contain no saving verb. */
export const hasChangedRecords = (step: ChatToolStep) =>
  step.status === 'ok' &&
  (Boolean(step.item) || isSavingTool(step) || otherWritingVerb.test(step.name));

const otherWritingVerb = /(^|__)(start|stop|assess|pick|rule_out)_/;

export const hasSavedFollowUp = (steps: readonly ChatToolStep[]) =>
  steps.some(({ name, status }) => status === 'ok' && /(^|__)save_chat_followup$/.test(name));

/** The input of a call, in one line. */
export function toolInputSummary({ name, input_summary, output }: ChatToolStep): string {
  const input = parseJsonObject(input_summary);
  if (!input) return input_summary.trim();
  // The most telling members come first, then any other text in the input:
  // {"command":7,"why":"tidy"} gives "tidy".
  const text = [...tellingMembers(name).map((key) => input[key]), ...Object.values(input)].find(
    isText,
  );
  if (text === undefined) return '';
  const url = name === 'read_page' ? parseHttpUrl(text) : undefined;
  if (!url) return name === 'web_search' ? `“${text}”` : text;
  // Without a title in the output, as before the call has finished, the address is shown without
  // its scheme and fragment.
  const title = parseToolData(output)?.title;
  return isText(title) ? title : url.hostname + url.pathname + url.search;
}

function tellingMembers(name: string): string[] {
  if (name === 'bash') return ['command'];
  if (name === 'read_page') return ['url'];
  if (name === 'web_search') return ['query'];
  return fileTools.has(name) ? ['path', 'pattern'] : ['title', 'name', 'query'];
}

/** The skill whose instructions a call read, if any. */
export function skillNameFromRead({ name, input_summary }: ChatToolStep): string | undefined {
  const path = name === 'read' ? parseJsonObject(input_summary)?.path : undefined;
  if (!isText(path) || path.includes('\0')) return undefined;
  const skill = skillFile.exec(resolvePath(path) ?? '')?.[1];
  // The pattern itself sets no limit on the length.
  return skill && skill.length <= 64 ? skill : undefined;
}

/**
 * Matched against a resolved path, which has no leading slash.
 */
const skillFile = /^data\/ostrel\/skills\/([a-z0-9]+(?:-[a-z0-9]+)*)\/SKILL\.md$/;

/** Normalises a path as the workspace does, without the leading slash. */
function resolvePath(given: string): string | undefined {
  const plain = given.replace(/[\u00a0\u2000-\u200a\u202f\u205f\u3000]/g, ' ').replace(/^@/, '');
  const path = plain.startsWith('file://') ? localFilePath(plain) : plain;
  if (path === undefined) return undefined;
  // Home is replaced first: the result starts with a slash, so only relative paths go under
  // /workspace.
  const absolute = path.replace(/^~\//, '/home/node/').replace(/^(?!\/)/, '/workspace/');
  const parts: string[] = [];
  for (const part of absolute.split('/')) {
    // At the root there is nothing to pop, so further ".." parts have no effect: /tmp/../../data
    // becomes data.
    if (part === '..') parts.pop();
    else if (part && part !== '.') parts.push(part);
  }
  return parts.join('/');
}

function localFilePath(address: string): string | undefined {
  try {
    const { hostname, pathname } = new URL(address);
    // An address on another host names no local file. A stray "%" makes the decoding throw, which
    // also ends in undefined.
    return hostname && hostname !== 'localhost' ? undefined : decodeURIComponent(pathname);
  } catch {
    return undefined;
  }
}
