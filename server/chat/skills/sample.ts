/*
 * Fills a sample account with skills and with replies that look as if they had loaded them. The
 * user's own drill is saved first, because the replies are then given skills by name and one of
 * them needs it. loadIn() finds a sample chat by its title and rewrites its first assistant
 * message with the step and the skill record from loadingOf(). The shopping override comes last,
 * so the replies are written while shopping still has its shipped text.
 */
import type { ChatItem } from '#/apps/chat/records.ts';
import type { Sample, Services } from '../../family.ts';
import { sampleDays } from '../../sampling.ts';
import { Things } from '../../shopping/things.ts';
import { messagesOf } from '../chats.ts';
import { skillNamed } from '../question.ts';
import { endedStep, startedStep, type Written } from '../reply.ts';
import { sampleChatTitled } from '../sampleChats.ts';
import { shippedSkills } from './shipped.ts';
import { Skills } from './skills.ts';

/** A skill of the user's own, an override with a newer shipped text, and replies that used them. */
export const writeSampleSkills: Sample = (services, owner) => {
  const { at } = sampleDays(services);
  const skills = new Skills(services, owner);
  const loadIn = (title: string, name: string, items: ChatItem[] = []) => {
    const messages = messagesOf(services.store, owner, sampleChatTitled(services, owner, title).id);
    const reply = messages.list().find(({ role }) => role === 'assistant');
    // A chat without an assistant message is skipped without an error.
    if (!reply) return;
    const { activity, skills_loaded } = loadingOf(services, owner, name);
    // Other attachments survive, but activity and items are replaced; a call without items
    // therefore leaves an empty list.
    const attachments = { ...reply.attachments, activity, items };
    messages.save(reply.id, { ...reply, attachments, skills_loaded });
  };

  skills.save('portuguese-drill', drill, { author: 'chat', date: at(9, '20:10') });
  for (const [title, name] of usedIn) loadIn(title, name);
  // The things must have been written before this runs. The match is case-sensitive, and without a
  // hit the reply simply gets no items.
  const jackets = new Things(services, owner).list().filter(({ title }) => /cycling/.test(title));
  loadIn(
    'Which bicycle for the quay',
    'shopping',
    jackets.map(({ uuid: id, title }) => ({
      ...{ kind: 'shopping_thing', action: 'updated', id, title },
      href: `/shopping/${id}`,
    })),
  );

  const { title, description } = skills.get('shopping');
  // texts[0] is the oldest shipped text, the one that the override is meant to start from.
  const first = shippedSkills.find(({ name }) => name === 'shopping')?.texts[0]?.body ?? '';
  // A string pattern replaces the first match alone, here the end of the "already on the list."
  // line. The added line lies away from those that the newer shipped text adds, so the two changes
  // can be merged.
  const body = first.replace('the list.', 'the list.\n- Look for a used one first.');
  // The date falls between the two shipped texts, so save() takes ostrel-1 as the base and
  // ostrel-2 is left waiting for the user's choice.
  skills.save('shopping', { title, description, body }, { date: at(18, '21:05') });
};

/** The part of a reply that loads a skill which the user hasn't selected. */
export function loadingOf(
  services: Services,
  owner: string,
  name: string,
): Pick<Written, 'activity' | 'skills_loaded'> {
  // The body becomes the output of the read step, while the other fields are recorded in
  // skills_loaded, from which Uses later counts.
  const { body, ...skill } = skillNamed(services, owner, name);
  const read = startedStep('read', { path: `/data/ostrel/skills/${name}/SKILL.md` });
  return {
    activity: [endedStep(read, { output: body }, 240)],
    skills_loaded: [{ ...skill, picked: false }],
  };
}

/**
 * Pairs of a chat title and a skill name. The titles have to match those of the sample chats, and
 * a skill may occur in several pairs.
 */
const usedIn = [
  ['A present for Sam', 'shopping'],
  ['My CV, shorter', 'tailor-cv'],
  ['What to ask for', 'prepare-for-a-talk'],
  ['Interview on Thursday', 'prepare-for-a-talk'],
  ['Sourdough that stays flat', 'cook-from-stock'],
  ['Emptying the freezer', 'cook-from-stock'],
  ['Headaches after short nights', 'read-flare-history'],
  ['Saving for Lisbon', 'check-a-savings-goal'],
  ['Portuguese for two weeks', 'portuguese-drill'],
] as const;

const drill = {
  title: 'Portuguese drill',
  description: 'Use when I want to practise Portuguese for Lisbon.',
  body: `- Use the Portuguese of Portugal.
- Ask five things that I would say in a café, a tram or a shop, one at a time.
- Correct one mistake in each answer, the one that matters most.
- End with the word that I got wrong most often.`,
};
