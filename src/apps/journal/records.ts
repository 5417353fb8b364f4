/**
 * Declares the shapes of journal and reflection data, with pure helpers that read or build them.
 * Payload fields are typed as unknown, so the reading helpers check a field's type before they use
 * it, and text goes through textOf. The building helpers make items in the same payload format
 * that the reading ones expect, so both sides must change together. The state of a reflection,
 * such as whether a question is owed, is derived from its turns and prose instead of being stored
 * as a flag.
 */
export interface Journal {
  id: string;
  name: string;
  privacy: string;
}

export interface JournalEntry {
  id: string;
  occurred_at: string;
  /** Sent back unchanged with an edit. */
  revision: number;
  items: JournalEntryItem[];
  /** Used only if the items contain no text. */
  note: string | null;
  /** Set for an entry that was created from a reflection. */
  preset_name: string | null;
}

export interface JournalEntryItem {
  id?: string | undefined;
  item_type: 'note' | 'attachment_ref';
  position: number;
  /** Fields of an unexpected type are ignored. */
  payload: Record<string, unknown>;
}

export interface JournalDay {
  date: string;
  entry_count: number;
  draft_reflection_count: number;
}

export interface JournalSearchHit {
  entry: JournalEntry;
  snippet: string;
  matched_in_transcript: boolean;
}

export interface JournalSearchPage {
  entries: JournalSearchHit[];
  total: number;
}

export type EntryKind = 'written' | 'voice' | 'reflection';

/** Both bounds are inclusive. */
export interface JournalSearchFilters {
  kind?: EntryKind | undefined;
  since?: string | undefined;
  until?: string | undefined;
}

export interface ReflectionPreset {
  key: string;
  name: string;
  opening_question: string;
}

export const defaultPresetKey = 'open-check-in';

export interface ReflectionSession {
  id: string;
  journal_id: string;
  status: 'draft' | 'complete';
  session_date: string;
  preset: Pick<ReflectionPreset, 'key' | 'name'>;
  turns: ReflectionTurn[];
  /**
   * Null means that no page was written, while an empty string is a page that was cleared. hasPage
   * depends on this difference.
   */
  prose: string | null;
  entry_id: string | null;
}

export interface ReflectionTurn {
  id: string;
  position: number;
  role: 'me' | 'interviewer';
  content: string;
  audio_asset_id: string | null;
  audio_mime_type: string | null;
  audio_duration_seconds: number | null;
}

export interface ReflectionTurnInput {
  content: string;
  audio_asset_id?: string | undefined;
  audio_mime_type?: string | undefined;
  audio_duration_seconds?: number | undefined;
}

/** An item that is a recording, with its valid fields. */
export interface VoiceItem {
  assetId: string;
  caption: string;
  transcript: string;
  duration: number | undefined;
}

/**
 * Joins the notes in the order of the array, without sorting by position. Notes "a" and "b" give
 * "a", a blank line and "b". With no note items the joined text is empty, so the entry's own note
 * is used, or an empty string if that is null.
 */
export function entryText({ items, note }: Pick<JournalEntry, 'items' | 'note'>): string {
  const notes = items.filter((item) => item.item_type === 'note');
  return notes.map((item) => textOf(item.payload.text)).join('\n\n') || (note ?? '');
}

export function voiceItems({ items }: Pick<JournalEntry, 'items'>): VoiceItem[] {
  return items.flatMap(({ item_type, payload }) => {
    const { kind, asset_id, caption, transcript, duration_seconds } = payload;
    // Without a string as its asset id there is no recording to refer to, so the item is dropped.
    // flatMap makes that possible, as an empty array adds nothing to the result.
    if (item_type !== 'attachment_ref' || kind !== 'audio' || typeof asset_id !== 'string')
      return [];
    // An empty or invalid caption gets the default, but a missing transcript stays an empty
    // string. The duration is checked by type, not by truthiness, so 0 is kept.
    return {
      assetId: asset_id,
      caption: textOf(caption) || 'Voice note',
      transcript: textOf(transcript),
      duration: typeof duration_seconds === 'number' ? duration_seconds : undefined,
    };
  });
}

/**
 * An empty preset name counts as none. One recording is enough for "Voice note", even if the entry
 * also has text. The entry's own preset_name isn't read here: the caller has to pass it.
 */
export function entryKindLabel(entry: JournalEntry, presetName?: string | null): string {
  return presetName || (voiceItems(entry).length > 0 ? 'Voice note' : 'Note');
}

export const noteItems = (text: string): JournalEntryItem[] => [
  { item_type: 'note', payload: { format: 'md', text }, position: 0 },
];

export function voiceNoteItem(
  assetId: string,
  { mimeType, duration }: { mimeType: string; duration: number },
  transcript: string,
): JournalEntryItem {
  // Position 1 leaves 0 to the note from noteItems, so the text precedes the recording when an
  // entry has both.
  return {
    item_type: 'attachment_ref',
    position: 1,
    payload: {
      kind: 'audio',
      asset_id: assetId,
      mime_type: mimeType,
      duration_seconds: duration,
      transcript,
      caption: 'Voice note',
    },
  };
}

/** Merges all notes into one, and keeps all other items. */
export const itemsWithText = (
  { items }: Pick<JournalEntry, 'items'>,
  text: string,
): JournalEntryItem[] => [...noteItems(text), ...items.filter((item) => item.item_type !== 'note')];

export const answerCount = ({ turns }: Pick<ReflectionSession, 'turns'>): number =>
  turns.filter((turn) => turn.role === 'me').length;

/**
 * A reply as the last turn means that no question has followed it yet. Without turns, at(-1) is
 * undefined and nothing is owed.
 */
export const isQuestionOwed = ({ turns }: ReflectionSession): boolean =>
  turns.at(-1)?.role === 'me';

/** Whether a reply is one of the turns, from the first position that it can have. */
export const hasRecorded = (
  { turns }: ReflectionSession,
  { text, position }: { text: string; position: number },
): boolean =>
  turns.some((turn) => turn.position >= position && turn.role === 'me' && turn.content === text);

/** Also true if the user has cleared the page. */
export const hasPage = (session: ReflectionSession | undefined): boolean =>
  typeof session?.prose === 'string';

/**
 * Brings a reply into the shape of a recorded turn: audio fields that are absent in the input
 * become null, as ReflectionTurn requires. The caller chooses the id and the position.
 */
export const replyTurn = (
  id: string,
  position: number,
  reply: ReflectionTurnInput,
): ReflectionTurn => ({
  id,
  position,
  role: 'me',
  content: reply.content,
  audio_asset_id: reply.audio_asset_id ?? null,
  audio_mime_type: reply.audio_mime_type ?? null,
  audio_duration_seconds: reply.audio_duration_seconds ?? null,
});

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
