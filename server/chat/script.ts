import type { ChatItem, ChatToolStep, LoadedSkill } from '#/apps/chat/records.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import type { Services } from '../family.ts';

/** The small server has no language model. Instead, the first script that fits a message replies to it. */
export interface Script {
  fits(asked: Asked): boolean;
  /** A `yield call(…)` returns the finished step, so that the text after it can depend on the result. */
  reply(asked: Asked): Moves;
  /** A message that triggers the script. The reply to any unknown message lists these. */
  example?: string;
}

export interface Asked {
  services: Services;
  owner: string;
  chatId: string;
  text: string;
  files: ChatFile[];
  /** The name of the selected skill. */
  skill: string | null;
  /** Details from the user's request; unknown for a message that was queued. */
  reader?: Reader | undefined;
}

export interface Reader {
  /** The server's address. */
  origin: string;
  /** For formatting dates as on the user's screens. */
  language?: string | undefined;
}

export type Moves = Generator<Move, void, ChatToolStep | undefined>;

export type Move =
  | { kind: 'think' | 'say'; text: string }
  | { kind: 'call'; name: string; input: object; run: () => ToolResult; ms: number };

export interface ToolResult {
  /** A text is used as it is; anything else is sent as JSON. */
  output: unknown;
  item?: ChatItem;
  /** The skill whose instructions were read by this call. */
  skill?: LoadedSkill;
}

export const think = (text: string): Move => ({ kind: 'think', text });

/** A reply that ends with a question sets its chat to waiting for the user. */
export const say = (text: string): Move => ({ kind: 'say', text });

/** Everything that `run` writes is saved, or nothing if it throws: then the step has failed. Takes `ms`. */
export const call = (name: string, input: object, run: () => ToolResult, ms = 600): Move => ({
  kind: 'call',
  name,
  input,
  run,
  ms,
});
