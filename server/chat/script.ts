import type { ChatItem, ChatToolStep, LoadedSkill } from '#/apps/chat/records.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import type { Services } from '../family.ts';

/** The small server has no model. A script answers in its place: the first that fits the message. */
export interface Script {
  fits(asked: Asked): boolean;
  /** A `yield call(…)` gives the finished step back, so that the words can follow what happened. */
  reply(asked: Asked): Moves;
  /** Something to write that sets it off. The reply to anything else lists these. */
  example?: string;
}

export interface Asked {
  services: Services;
  owner: string;
  chatId: string;
  text: string;
  files: ChatFile[];
  /** The name of the picked skill. */
  skill: string | null;
  /** How the user reached the server; not known for a message that waited. */
  reader?: Reader | undefined;
}

export interface Reader {
  /** The server's address. */
  origin: string;
  /** For dates as the user's own screens write them. */
  language?: string | undefined;
}

export type Moves = Generator<Move, void, ChatToolStep | undefined>;

export type Move =
  | { kind: 'think' | 'say'; text: string }
  | { kind: 'call'; name: string; input: object; run: () => ToolResult; ms: number };

export interface ToolResult {
  /** A text stands as it is; anything else travels as JSON. */
  output: unknown;
  item?: ChatItem;
  /** The skill whose instructions this call read. */
  skill?: LoadedSkill;
}

export const think = (text: string): Move => ({ kind: 'think', text });

/** A reply that ends in a question leaves its chat waiting for the user. */
export const say = (text: string): Move => ({ kind: 'say', text });

/** What `run` writes is kept whole. When it throws, nothing is, and the step has failed. It takes `ms`. */
export const call = (name: string, input: object, run: () => ToolResult, ms = 600): Move => ({
  kind: 'call',
  name,
  input,
  run,
  ms,
});
