/*
 * Works out what a reply saved or failed to save, as one list for its rows. `mergeChanges` starts
 * from the items stored with the message and replays the tool steps in order over a map, so later
 * steps overwrite earlier ones with the same key. Outputs add facts to the description, and inputs
 * help to tell which item a call without an item of its own was about. `listedChanges` then sorts
 * out what is worth a row, using `isLinkablePath`.
 */
import { redirectLegacyPath } from '#/ui/app/legacyPaths.ts';
import { chatFileSchema } from '#/ui/files/chatFileSchema.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import type { ChatItem, ChatToolStep } from '../records.ts';
import { humanizeToolName } from './toolLabels.ts';
import { isText, parseToolData } from './toolOutput.ts';
import { bareToolName, isSavingTool } from './tools.ts';
import { itemKey } from './turns.ts';

/** Something that a reply saved, or failed to save. */
export interface SavedChange {
  /**
   * The key of the item, or the id of the step when a failed save can't be matched to an earlier
   * change.
   */
  key: string;
  name: string;
  item?: ChatItem | undefined;
  failed: boolean;
  description: string;
  file?: ChatFile | undefined;
}

/**
 * Without a step the change counts as saved, and its description rests on the item alone.
 */
export function changeFromItem(item: ChatItem, step?: ChatToolStep): SavedChange {
  const output = step && parseToolData(step.output);
  return {
    key: itemKey(item),
    name: item.title,
    item,
    failed: step?.status === 'failed',
    description: describeChange(item, output),
    file: item.kind === 'file' ? chatFileSchema.safeParse(output).data : undefined,
  };
}

/**
 * Facts from the output replace the plain word: status `on_hold` with rating 7 gives "on hold,
 * rated 7/10", and neither gives "added" or "updated".
 */
function describeChange({ kind, action }: ChatItem, output: Record<string, unknown> = {}): string {
  const { source, status, rating } = output;
  if (kind === 'skill') return action === 'updated' ? 'skill updated' : 'skill added';
  if (kind === 'file') return (isText(source) && source) || 'made in this reply';
  const facts = [];
  if (isText(status) && watchStatuses.includes(status)) facts.push(status.replace('_', ' '));
  if (typeof rating === 'number') facts.push(`rated ${rating}/10`);
  return facts.join(', ') || (action === 'created' ? 'added' : 'updated');
}

const watchStatuses = ['completed', 'watching', 'planned', 'dropped', 'on_hold'];

/** One change per item, as the last step that touched it left it. */
export function mergeChanges(items: readonly ChatItem[], steps: readonly ChatToolStep[]) {
  const changes = new Map(items.map((item) => [itemKey(item), changeFromItem(item)]));
  const keep = (change: SavedChange) => changes.set(change.key, change);

  for (const step of steps) {
    // A running call has no result yet. A failed call counts only if it was meant to save, so a
    // failed read leaves no row.
    if (step.status === 'running' || (step.status === 'failed' && !isSavingTool(step))) continue;
    if (step.item) {
      const key = itemKey(step.item);
      // The message's own version of the item is preferred to the step's, so its title is the one
      // shown.
      const change = changeFromItem(items.find((one) => itemKey(one) === key) ?? step.item, step);
      // An earlier attempt at the same change failed.
      for (const { key, item, name } of changes.values()) {
        // An entry without an item is a failed save, which can be matched only by name. Deleting
        // from a `Map` during its iteration is allowed and skips no other entry.
        if (!item && name === change.name) changes.delete(key);
      }
      keep(change);
    } else if (isSavingTool(step)) {
      const input = parseToolData(step.input_summary) ?? {};
      // The step names no item, so its input is compared with the changes gathered so far; the
      // first match in their order is taken.
      const meant = [...changes.values()].find((change) => pointsAt(input, change));
      // A failure takes over the key of the change it points at, so it replaces that row instead
      // of standing beside it.
      if (step.status === 'failed') keep(failedSave(step, input, meant));
      else if (meant?.item) keep(changeFromItem(meant.item, step));
    }
  }
  return [...changes.values()];
}

/**
 * Members that end like an id are compared with the item's id, and only `title` and `name` with
 * its name: `job_uuid: '7'` finds the item with id 7.
 */
const pointsAt = (input: Record<string, unknown>, { item, name }: SavedChange) =>
  Object.entries(input).some(([member, value]) =>
    /^id$|_id$|_uuid$/.test(member)
      ? value === item?.id
      : (member === 'title' || member === 'name') && value === name,
  );

/**
 * The name is the best one known: that of the matched change, then the one in the input, then one
 * made from the tool. For the last, `x__update_job_application` loses its prefix and its verb,
 * which gives "Job application".
 */
function failedSave(step: ChatToolStep, input: Record<string, unknown>, meant?: SavedChange) {
  const given = input.title ?? input.name;
  const thing = humanizeToolName(bareToolName(step.name).replace(/^[^_]*_/, ''));
  return {
    key: meant?.key ?? step.id,
    name: meant?.name || (isText(given) && given) || thing,
    item: meant?.item,
    failed: true,
    description: 'not saved',
  };
}

/** The changes to list: failed saves first, then those with a link. */
export const listedChanges = (changes: readonly SavedChange[]) => [
  ...changes.filter(({ failed }) => failed),
  ...changes.filter(({ failed, item }) => !failed && item && isLinkablePath(item.href)),
];

/**
 * The first list is tested against the path as given, the second against its redirected form, or
 * the path itself if there is no redirect.
 */
export function isLinkablePath(path: string): boolean {
  const current = redirectLegacyPath(path) ?? path;
  return places.some((place) => place.test(path)) || movedPlaces.some((one) => one.test(current));
}

/**
 * Anchored at both ends, so an extra segment or an absolute address fails: `/shopping/1a-2b`
 * matches, `/shopping/1a-2b/x` doesn't.
 */
const places = [
  /^\/chat\/skills\/[a-z0-9]+(-[a-z0-9]+)*$/,
  /^\/chat\/files\/[^/]+$/,
  /^\/profile\/shopping$/,
  /^\/shopping\/[\da-fA-F-]+$/,
  /^\/jobs\/(companies(\/[\da-fA-F-]+)?|looking-for)(\?.*)?$/,
];

/** Links to these may still use an old path. */
const movedPlaces = [
  /^\/(notes\/documents|grocery\/(shopping|recipes)|issues|journal\/entries|jobs\/roles|watch)\//,
  /^\/(grocery\/inventory|wallet|meals\/nutrition|health(\/body|\/feelings(\/setup)?)?)$/,
  /^\/(health(\/feelings)?|time\/day)\?date=\d{4}-\d\d-\d\d$/,
  /^\/(medicine|symptoms\/[\da-fA-F-]+\/episodes)\/[\da-fA-F-]+$/,
];
