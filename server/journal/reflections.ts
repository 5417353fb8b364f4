/*
 * Runs a reflection as a conversation that ends in a journal entry. A session begins as a draft
 * with one question; a reply is appended and answered by the next question, and a page of prose
 * can be written from the answers or edited by hand. Keeping it creates the entry and makes the
 * session complete, after which the draft check blocks further changes. Changes to the turns pass
 * through ask, which saves them together with the question that follows, so a stored session ends
 * with a question from the interviewer.
 */
import { randomUUID } from 'node:crypto';
import {
  answerCount,
  type JournalEntry,
  noteItems,
  type ReflectionSession,
  type ReflectionTurnInput,
  replyTurn,
} from '#/apps/journal/records.ts';
import { dayIn, instantAt } from '../days.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { Entries } from './entries.ts';
import { nextQuestion, pageOf, presetNamed } from './interviewer.ts';
import { Recordings } from './recordings.ts';

/**
 * The zone is stored because keep may run much later and has to decide then which calendar day it
 * is for the user.
 */
type StoredSession = ReflectionSession & { timezone: string };

/** A user's reflections. */
export class Reflections {
  private readonly services: Services;
  private readonly sessions: Records<StoredSession>;
  private readonly entries: Entries;
  private readonly recordings: Recordings;

  constructor(services: Services, owner: string) {
    this.services = services;
    this.sessions = services.store.records('journal-reflections', owner);
    this.entries = new Entries(services, owner);
    this.recordings = new Recordings(services, owner);
  }

  get(id: string): StoredSession {
    return found(this.sessions.get(id), 'Reflection');
  }

  /** Sorted by start, latest first. */
  list(journal: string, status?: ReflectionSession['status']): ReflectionSession[] {
    // The filters produce new arrays, so reversing in place does not disturb what the store
    // returned.
    return this.sessions
      .list()
      .filter((session) => session.journal_id === journal)
      .filter((session) => status === undefined || session.status === status)
      .reverse();
  }

  /**
   * Gives undefined for an entry that was written directly and did not come from a reflection.
   */
  ofEntry(entry: string): ReflectionSession | undefined {
    return this.sessions.list().find((session) => session.entry_id === entry);
  }

  /**
   * The first question is added by ask before anything is saved, so a reflection is never stored
   * with an empty conversation.
   */
  start(
    journal_id: string,
    presetKey: string,
    session_date: string,
    timezone = this.services.zone,
  ) {
    return this.ask({
      id: randomUUID(),
      journal_id,
      status: 'draft',
      session_date,
      timezone,
      ...beginningOf(presetKey),
      prose: null,
      entry_id: null,
    });
  }

  /**
   * Possible only before the first answer, because the turns are discarded: the old opening
   * question goes and ask adds the one for the new preset.
   */
  switchPreset(id: string, presetKey: string): ReflectionSession {
    const session = this.draft(id);
    if (answerCount(session) > 0) throw new Refusal(409, 'This reflection has already begun.');
    return this.ask({ ...session, ...beginningOf(presetKey) });
  }

  reply(id: string, reply: ReflectionTurnInput): ReflectionSession {
    const session = this.draft(id);
    // Done before the reply is saved, so a recording that is refused leaves the conversation as it
    // was. The holder is the reflection's id, not that of the later entry, and remove relies on
    // this.
    if (reply.audio_asset_id) this.recordings.attach(session.journal_id, reply.audio_asset_id, id);
    // The number of turns so far serves as the position of the new one: after the opening question
    // it is 1.
    const turn = replyTurn(randomUUID(), session.turns.length, reply);
    return this.ask({ ...session, turns: [...session.turns, turn] });
  }

  /**
   * Can be repeated without piling up questions, since ask returns the session unchanged while its
   * last turn is a question.
   */
  askAgain(id: string): ReflectionSession {
    return this.ask(this.draft(id));
  }

  /**
   * Replaces any prose already there, including what the user has edited. With no answers there is
   * nothing to write from, hence the 409.
   */
  writePage(id: string): ReflectionSession {
    const session = this.draft(id);
    if (answerCount(session) === 0) throw new Refusal(409, 'Reply at least once first.');
    return this.editPage(id, pageOf(session));
  }

  editPage(id: string, prose: string): ReflectionSession {
    return this.sessions.save(id, { ...this.draft(id), prose });
  }

  /** Creates only one entry, however often it is called, on the day that the reflection is about. */
  keep(id: string, prose: string, moment?: string): JournalEntry {
    // Uses get and not draft, because a second call on a completed session has to succeed.
    const session = this.get(id);
    // The prose of a repeated call is ignored; the entry is returned as it stands now.
    if (session.entry_id) return this.entries.get(session.entry_id);
    const { journal_id, session_date, timezone, preset } = session;
    const now = moment ?? this.services.now().toISOString();
    // A reflection about 9 March that is kept on 9 March gets the actual time. Kept on the morning
    // of the 10th, it gets 21:00 on the 9th in the session's zone, so the entry does not slip to
    // the wrong day.
    const at =
      dayIn(now, timezone) === session_date ? now : instantAt(session_date, '21:00', timezone);
    const entry = this.entries.add(journal_id, at, noteItems(prose), preset.name);
    // Saved after the entry, whose id it needs. The entry_id makes later calls return early, and
    // the status makes draft refuse.
    this.sessions.save(id, { ...session, prose, status: 'complete', entry_id: entry.id });
    return entry;
  }

  /**
   * Works for drafts and completed sessions alike and leaves a kept entry in place. Whoever
   * deletes the entry has to call this as well.
   */
  remove(id: string): void {
    this.sessions.remove(this.get(id).id);
    this.recordings.removeOf(id);
  }

  /**
   * The guard for changes to the conversation or the page: an unknown id is refused by get, a kept
   * reflection with 409.
   */
  private draft(id: string): StoredSession {
    const session = this.get(id);
    if (session.status !== 'draft') throw new Refusal(409, 'This reflection has been kept.');
    return session;
  }

  /** Adds a question if the user has answered the last one. */
  private ask(session: StoredSession): ReflectionSession {
    const { id, turns } = session;
    // With no turns yet, at(-1) is undefined and the opening question is added. If a question is
    // already waiting, nothing is saved.
    if (turns.at(-1)?.role === 'interviewer') return session;
    const turn = replyTurn(randomUUID(), turns.length, { content: nextQuestion(session) });
    return this.sessions.save(id, {
      ...session,
      turns: [...turns, { ...turn, role: 'interviewer' }],
    });
  }
}

/**
 * The preset's name is copied into the session, and the empty list of turns is what makes ask
 * begin from the start.
 */
const beginningOf = (key: string) => ({ preset: { key, name: presetNamed(key).name }, turns: [] });
