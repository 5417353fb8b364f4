/*
 * Turns a request into a question for the assistant and stores it as a user message. readQuestion
 * checks the chat, the setup and the files and writes nothing; addQuestion later saves the message
 * and marks its files as sent. Skills travel as names and are looked up when the message is
 * stored.
 */
import * as z from 'zod/mini';
import { type LoadedSkill, skillTitleFromName } from '#/apps/chat/records.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { settingsOf } from '../admin/providers.ts';
import { found, Refusal, type Request, type Services } from '../family.ts';
import { readBody, userOf } from '../requests.ts';
import * as field from '../schemas.ts';
import { addMessage, chatOf } from './chats.ts';
import { chatFilesOf, recordOf } from './files.ts';
import { Skills, versionLabel } from './skills/skills.ts';

/** A message from the user to the assistant. */
export interface Question {
  content: string;
  files: ChatFile[];
  /** A skill's name. */
  skill: string | null;
}

/** Reads the message from a request, if its chat can receive one. */
export async function readQuestion(c: Request, services: Services): Promise<Question> {
  // The body is validated first, then the chat, then the setup, and the first failure decides the
  // answer.
  const { content, file_ids = [], skill = null } = await readBody(c, questionBody);
  const owner = userOf(c);
  if (chatOf(services.store, owner, c.req.param('chat')).read_only) {
    throw new Refusal(409, 'This chat is read-only.');
  }
  if (!settingsOf(services).deepseek_configured) throw new Refusal(503, 'Chat is not set up.');
  const stored = chatFilesOf(services.store, owner);
  // One unknown file id refuses the whole message, before anything is stored.
  const files = file_ids.map((id) => recordOf(found(stored.get(id), 'File')));
  return notEmpty({ content, files, skill });
}

/**
 * A message needs one of three things: text other than whitespace, a file, or a skill. A file with
 * blank text passes, while blank text alone is a 422. The type parameter lets callers keep their
 * extra fields.
 */
export function notEmpty<Asked extends Question>(question: Asked): Asked {
  if (question.content.trim() || question.files.length > 0 || question.skill) return question;
  throw new Refusal(422, 'This message is empty.');
}

export const questionText = field.text(8000);

const questionBody = z.object({
  content: questionText,
  file_ids: z.optional(z.array(z.string()).check(z.maxLength(10, 'Send at most 10 files'))),
  skill: z.nullish(z.string().check(z.regex(/^[a-z0-9]+(-[a-z0-9]+)*$/), z.maxLength(64))),
});

/** Stores it as the user's message. Its files keep the id of the first chat that they were sent in. */
export function addQuestion(
  services: Services,
  owner: string,
  chatId: string,
  { content, files, skill }: Question,
  created_at?: string,
) {
  // Only the name and title go into the message; the skill's body is left out.
  const picked = skill ? skillNamed(services, owner, skill) : null;
  const message = addMessage(services, owner, chatId, {
    role: 'user',
    content,
    created_at,
    skill: picked && { name: picked.name, title: picked.title },
    attachments: { files },
  });
  // Read after the message was added, so the title is the one the chat has by then.
  const { title } = chatOf(services.store, owner, chatId);
  const sent_in = { session_id: chatId, title, sent_at: message.created_at };
  const stored = chatFilesOf(services.store, owner);
  for (const file of files.map(({ id }) => stored.get(id))) {
    // A file that has been removed is skipped, and one with sent_in keeps it: sent in chat A and
    // then in B, it still points to A.
    if (file && !file.sent_in) stored.save(file.id, { ...file, sent_in });
  }
  return message;
}

/**
 * A name without a matching skill doesn't fail. It yields a title made from the name, with an
 * empty version and body.
 */
export function skillNamed(
  services: Services,
  owner: string,
  name: string,
): Omit<LoadedSkill, 'picked'> & { body: string } {
  const skill = new Skills(services, owner).find(name);
  if (!skill) return { name, title: skillTitleFromName(name), version_label: '', body: '' };
  return { name, title: skill.title, version_label: versionLabel(skill), body: skill.body };
}
