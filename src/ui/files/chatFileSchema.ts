import * as z from 'zod/mini';

/** A file that the assistant can access. Validates one from outside: an upload's response, or navigation state. */
export const chatFileSchema = z.object({
  id: z.string(),
  origin: z.enum(['uploaded', 'made']),
  name: z.string(),
  /** The file's path in the assistant's workspace, under "/workspace/". */
  path: z.string(),
  kind: z.enum(['image', 'pdf', 'word', 'text']),
  content_type: z.string(),
  size_bytes: z.number(),
  pages: z.nullable(z.number()),
  width: z.nullable(z.number()),
  height: z.nullable(z.number()),
  /** Whether the server found text in the file. */
  text_state: z.enum(['read', 'none']),
  text_chars: z.number(),
  has_preview: z.boolean(),
  /** The user's short note about an image. */
  note: z.nullable(z.string()),
  source: z.nullable(z.string()),
  created_at: z.string(),
  /** Changes with every modification, so caches of the file's bytes use it as their key. */
  updated_at: z.string(),
  /** The message that the file was first sent with. */
  sent_in: z.nullable(z.object({ session_id: z.string(), title: z.string(), sent_at: z.string() })),
});
