import type { ChatActivity, ChatMessage, ChatPhase } from '../records.ts';
import {
  type LiveReply,
  mergeSteeredMessages,
  type ReplySegment,
  storedSegments,
} from '../reply/segments.ts';
import type { PendingMessage } from '../sessionController.ts';

/** A reply that is not among the stored messages yet, with the message that it answers. */
export interface ShownRun {
  message: PendingMessage;
  /** This device sent the message. */
  isOwn: boolean;
  phase: ChatPhase;
  segments: readonly ReplySegment[];
}

/** The stream reports a steered message only once it is read, the activity at once. */
export function ownRun(
  message: PendingMessage,
  reply: LiveReply,
  activity?: ChatActivity,
): ShownRun {
  const steered = activity?.running ? activity.steered : [];
  const segments = mergeSteeredMessages(reply.segments, steered);
  return { message, isOwn: true, phase: reply.phase, segments };
}

export function polledRun(activity: ChatActivity, startedAt: string): ShownRun {
  const { content, files, skill, phase, thinking, steps, text, steered } = activity;
  const segments = storedSegments({ reasoning: thinking, activity: steps }, text);
  return {
    message: { content: content || null, files: files ?? [], skill, startedAt },
    isOwn: false,
    phase,
    segments: mergeSteeredMessages(segments, steered),
  };
}

/** The run's message as a bubble of its own, unless it is empty or its stored copy is there. */
export function pendingBubble({ message, isOwn }: ShownRun, stored: readonly ChatMessage[]) {
  const { files, skill, startedAt } = message;
  const content = scheduledInstruction.test(message.content ?? '') ? '' : (message.content ?? '');
  if (!content && files.length === 0 && !skill) return null;
  // This device's clock may be behind the server's, so an earlier "yes" could pass for a copy.
  const isStored = (isOwn ? stored.slice(-1) : stored).some(
    (one) => one.role === 'user' && one.content === content && one.created_at >= startedAt,
  );
  return isStored ? null : { content, files, skill };
}

const scheduledInstruction = /^\[Scheduled follow-up [\da-fA-F-]{36}\]\r?\n/;
