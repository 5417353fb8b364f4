/*
 * Plays a scripted reply move by move, and tells listeners about each piece as it appears. play
 * pulls moves from the script, make turns them into text or tool steps, and before each move
 * waiting steering messages are read. The same progress is kept twice: activity is the running
 * total for the whole reply, while entries splits it into separate messages. stop only sets a flag
 * and ends the current pause, so every step that waits checks the flag afterwards.
 */
import { randomUUID } from 'node:crypto';
import type {
  ChatActivity,
  ChatMessage,
  ChatToolStep,
  LoadedSkill,
  SteeredMessage,
} from '#/apps/chat/records.ts';
import { Refusal } from '../family.ts';
import type { Question } from './question.ts';
import { type Asked, type Move, type Moves, say, type ToolResult } from './script.ts';

/** The content of one assistant message, in the order in which it is shown. */
export interface Written {
  reasoning: string;
  content: string;
  activity: ChatToolStep[];
  skills_loaded: LoadedSkill[];
}

export type Listener = (event: string, data: object) => void;

/** A reply that is being played from its script, at reading speed. It doesn't store any message itself. */
export class Reply {
  readonly activity: ChatActivity;
  /** The assistant's messages so far, and between them the user's steering messages. */
  readonly entries: (Written | Question)[] = [];
  readonly listeners = new Set<Listener>();
  /** Steering messages that the reply has not read yet. */
  readonly unread: (Question & { id: string })[] = [];
  private readonly asked: Asked;
  /**
   * Does nothing until the first pause puts its own resolve here.
   */
  private wake = () => {};

  /**
   * Spreading idle copies only its top level, so steps and steered get new arrays here; otherwise
   * every reply would push into the shared ones.
   */
  constructor(asked: Asked, { content, skill, created_at, attachments }: ChatMessage) {
    this.asked = asked;
    this.activity = {
      ...idle,
      running: true,
      started_at: created_at,
      steps: [],
      steered: [],
      content,
      files: attachments?.files ?? [],
      skill: skill ?? null,
    };
  }

  async play(moves: Moves): Promise<void> {
    // The result of a tool call goes back into the script through next, so the script can react to
    // it. After text the value is undefined.
    for (let step: ChatToolStep | undefined; !this.activity.stopped; ) {
      await this.readSteers();
      const next = moves.next(step);
      if (next.done) return;
      step = await this.make(next.value);
    }
  }

  /**
   * Queues the message and shows it as unread at once. It enters entries only when readSteers
   * reaches it, so whatever is still in unread at the end was never seen by the reply.
   */
  steer(question: Question): void {
    const id = randomUUID();
    const { content, files } = question;
    this.unread.push({ ...question, id });
    const after_steps = this.activity.steps.length;
    this.activity.steered.push({ id, content, files, after_steps, read: false });
  }

  stop(): void {
    this.activity.stopped = true;
    // Without this a stop would take effect only after the current pause had run its full time.
    this.wake();
  }

  tell(event: string, data: object): void {
    for (const listener of this.listeners) listener(event, data);
  }

  private async readSteers(): Promise<void> {
    while (!this.activity.stopped) {
      // Taken out one at a time, so a stop during the answer to the first message leaves the later
      // ones in unread.
      const question = this.unread.shift();
      if (!question) return;
      const { id, content, files } = question;
      const message: SteeredMessage = {
        ...{ id, content, files },
        after_steps: this.activity.steps.length,
        read: true,
      };
      // Replaces the unread entry of the same id, and thereby keeps its position in the list.
      this.activity.steered = this.activity.steered.map((one) => (one.id === id ? message : one));
      this.entries.push(question);
      this.tell('steer_read', message);
      await this.make(say('I have read what you added. A script keeps its course, though.'));
    }
  }

  private async make(move: Move): Promise<ChatToolStep | undefined> {
    // After a stop during readSteers, play still pulls one more move. It is dropped here before it
    // changes anything.
    if (this.activity.stopped) return undefined;
    if (move.kind === 'call') return this.callTool(move);
    const { phase, event, whole, part } = writing[move.kind];
    const message = this.messageFor(move.kind);
    this.activity.phase = phase;
    this.tell('phase', { phase });
    // Separates this passage from earlier ones of its kind by a blank line; the first has none
    // before it.
    const text = this.activity[whole] ? `\n\n${move.text}` : move.text;
    // Cuts the text into pieces of up to two words with the whitespace before them: 'I have read'
    // becomes 'I have' and ' read'. Whitespace at the very end is dropped.
    for (const delta of text.match(/(\s*\S+){1,2}/g) ?? []) {
      await this.pause(50);
      if (this.activity.stopped) break;
      this.activity[whole] += delta;
      message[part] += delta;
      this.tell(event, { delta });
    }
    return undefined;
  }

  /**
   * The step is visible as running during the pause, and the tool does its work only after it.
   * Success and failure both end in a step, so a failing tool doesn't break off the reply.
   */
  private async callTool({ name, input, run, ms }: Move & { kind: 'call' }) {
    const message = this.messageFor('call');
    const started = startedStep(name, input);
    this.activity.phase = 'tool';
    // push returns the new length, so one less is the index at which the finished step replaces
    // this one.
    const index = this.activity.steps.push(started) - 1;
    this.tell('tool_start', started);
    await this.pause(ms);
    const step = await this.asked.services.store
      .inTurn(() => {
        // Checked inside the turn, immediately before run, so a reply stopped while waiting saves
        // nothing more. The refusal becomes a failed step.
        if (this.activity.stopped) throw new Refusal(409, 'The reply was stopped.');
        const result = run();
        if (result.skill) message.skills_loaded.push(result.skill);
        return endedStep(started, result, ms);
      })
      .catch((failure) => failedStep(started, failure));
    this.activity.steps[index] = step;
    // The message receives finished steps only, unlike activity, which also shows the running one.
    message.activity.push(step);
    this.tell('tool_end', step);
    return step;
  }

  /** The last message, or a new one if this part would be out of order in it. */
  private messageFor(kind: Move['kind']): Written {
    const last = this.entries.at(-1);
    if (last && 'activity' in last) {
      // Within a message the order is reasoning, content, tool steps. Text after a tool step
      // therefore opens a new message, as does reasoning after content, while a call can always
      // join the last one. A steering message has no activity and so also forces a new message.
      const isInOrder = last.activity.length === 0 && (kind === 'say' || !last.content);
      if (kind === 'call' || isInOrder) return last;
    }
    const message = { reasoning: '', content: '', activity: [], skills_loaded: [] };
    this.entries.push(message);
    return message;
  }

  private pause(ms: number): Promise<void> {
    return new Promise((resolve) => {
      this.wake = resolve;
      // Whichever comes first, the wait or a stop, settles the promise; resolving it again has no
      // effect.
      this.asked.services.wait(ms).then(resolve);
    });
  }
}

const writing = {
  think: { phase: 'thinking', event: 'thinking_delta', whole: 'thinking', part: 'reasoning' },
  say: { phase: 'responding', event: 'text_delta', whole: 'text', part: 'content' },
} as const;

/** The activity of a chat that has had no reply since the server started. */
export const idle: ChatActivity = {
  running: false,
  started_at: null,
  stopped: false,
  phase: 'preparing',
  text: '',
  thinking: '',
  steps: [],
  steered: [],
  content: null,
  files: [],
  skill: null,
};

export const startedStep = (name: string, input: object): ChatToolStep => ({
  id: randomUUID(),
  name,
  input_summary: JSON.stringify(input),
  output: '',
  status: 'running',
});

export const endedStep = (
  step: ChatToolStep,
  { output, item }: ToolResult,
  duration_ms: number,
): ChatToolStep => ({
  ...step,
  status: 'ok',
  output: typeof output === 'string' ? output : JSON.stringify(output),
  item: item ?? null,
  duration_ms,
});

export function failedStep(step: ChatToolStep, failure: unknown): ChatToolStep {
  // A refusal carries a message meant for the user. Other failures are logged, and the user sees a
  // general text.
  if (!(failure instanceof Refusal)) console.error(failure);
  const error = failure instanceof Refusal ? failure.message : 'The tool failed.';
  return { ...step, status: 'failed', error };
}
