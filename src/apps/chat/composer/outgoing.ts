import * as z from 'zod/mini';
import { thinkingLevels } from '#/api/chatModels.ts';
import { chatFileSchema } from '#/ui/files/chatFileSchema.ts';

const orNone = <T>(schema: z.ZodMiniType<T>) => z.catch(z.nullable(schema), null);

/** The schema of an `Outgoing` in storage, which an older version of the client may have written. */
export const outgoingFields = {
  text: z.string(),
  files: z.catch(z.array(chatFileSchema), () => []),
  skill: orNone(z.object({ name: z.string(), title: z.string() })),
  model: orNone(z.object({ model_id: z.string(), thinking: z.enum(thinkingLevels) })),
  projectId: orNone(z.string()),
};
