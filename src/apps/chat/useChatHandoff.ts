import { useEffect, useEffectEvent, useRef } from 'react';
import { useLocation, useNavigate } from 'react-router';
import * as z from 'zod/mini';
import { thinkingLevels } from '#/api/chatModels.ts';
import { chatFileSchema } from '#/ui/files/chatFileSchema.ts';
import type { ChatHandoff } from './shared/handoff.ts';

/** Acts once on what the user arrived with: neither Back nor a reload repeats it. */
export function useChatHandoff(enabled: boolean, onHandoff: (handoff: ChatHandoff) => void): void {
  const { key, pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const actedOn = useRef<string>(undefined);
  const act = useEffectEvent(onHandoff);

  useEffect(() => {
    if (!enabled || actedOn.current === key) return;
    const handoff = parseChatHandoff(state);
    if (!handoff) return;
    actedOn.current = key;
    navigate({ pathname, search }, { replace: true });
    act(handoff);
  }, [enabled, key, pathname, search, state, navigate]);
}

/** A navigation's state outlives updates of the client, so it may hold anything. */
export function parseChatHandoff(state: unknown): ChatHandoff | null {
  const carried = stateSchema.safeParse(state).data?.chatHandoff;
  if (!carried) return null;
  const { kind, text, files, skill } = carried;
  if (!text.trim() && files.length === 0 && !skill) return null;
  if (kind === 'send') return { ...carried, kind };
  return skill ? { kind, text, skill } : { kind, text };
}

const modelSchema = z.object({ model_id: z.string(), thinking: z.enum(thinkingLevels) });
const orNone = <T>(schema: z.ZodMiniType<T>) => z.catch(z.nullable(schema), null);

const stateSchema = z.object({
  chatHandoff: z.object({
    kind: z.enum(['draft', 'send']),
    text: z.string(),
    files: z.catch(z.array(chatFileSchema), () => []),
    skill: orNone(z.object({ name: z.string(), title: z.string() })),
    model: orNone(modelSchema),
    projectId: orNone(z.string()),
  }),
});
