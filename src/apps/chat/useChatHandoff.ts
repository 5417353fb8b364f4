import * as z from 'zod/mini';
import { useActOnce } from '#/ui/frame/toldOnce.ts';
import { outgoingFields } from './composer/outgoing.ts';
import type { ChatHandoff } from './shared/handoff.ts';

/** Handles what the user was sent here with once: neither Back nor a reload repeats it. */
export function useChatHandoff(enabled: boolean, onHandoff: (handoff: ChatHandoff) => void): void {
  const act = (told: unknown) => {
    const handoff = parseChatHandoff(told);
    if (handoff) onHandoff(handoff);
  };
  useActOnce('chatHandoff', act, enabled);
}

/** Navigation state outlives updates of the client, so it may be anything. */
export function parseChatHandoff(told: unknown): ChatHandoff | null {
  const carried = handoffSchema.safeParse(told).data;
  if (!carried) return null;
  const { kind, text, files, skill } = carried;
  if (!text.trim() && files.length === 0 && !skill) return null;
  if (kind === 'send') return { ...carried, kind };
  return skill ? { kind, text, skill } : { kind, text };
}

const handoffSchema = z.object({ kind: z.enum(['draft', 'send']), ...outgoingFields });
