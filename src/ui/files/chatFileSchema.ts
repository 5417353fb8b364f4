import * as z from 'zod/mini';
import type { ChatFile } from './records.ts';

/** Validates a file record from outside: an upload's response, or navigation state. */
export const chatFileSchema: z.ZodMiniType<ChatFile> = z.object({
  id: z.string(),
  origin: z.enum(['uploaded', 'made']),
  name: z.string(),
  path: z.string(),
  kind: z.enum(['image', 'pdf', 'word', 'text']),
  content_type: z.string(),
  size_bytes: z.number(),
  pages: z.nullable(z.number()),
  width: z.nullable(z.number()),
  height: z.nullable(z.number()),
  text_state: z.enum(['read', 'none']),
  text_chars: z.number(),
  has_preview: z.boolean(),
  note: z.nullable(z.string()),
  source: z.nullable(z.string()),
  created_at: z.string(),
  updated_at: z.string(),
  sent_in: z.nullable(z.object({ session_id: z.string(), title: z.string(), sent_at: z.string() })),
});
