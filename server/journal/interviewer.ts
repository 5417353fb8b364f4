/*
 * Leads a reflection without a language model. The number of answers given so far selects the next
 * question from the script of the session's preset, so no position has to be stored. At the end,
 * the user's answers are joined into a page.
 */
import {
  answerCount,
  type ReflectionPreset,
  type ReflectionSession,
} from '#/apps/journal/records.ts';
import { Refusal } from '../family.ts';

/** There is no language model here: the questions are fixed, and the page consists of the answers. */
const scripts: (ReflectionPreset & { followUps: string[] })[] = [
  {
    key: 'open-check-in',
    name: 'Open check-in',
    opening_question: 'How are you, right now?',
    followUps: ['What has had most of your attention?', 'What would make the next hours easier?'],
  },
  {
    key: 'evening-review',
    name: 'Evening review',
    opening_question: 'What will you remember of today?',
    followUps: ['What was harder than you expected?', 'What can wait until tomorrow?'],
  },
  {
    key: 'gratitude',
    name: 'Small good things',
    opening_question: 'What went well that you nearly missed?',
    followUps: ['Who had a hand in it?', 'How could there be more of it?'],
  },
  {
    key: 'decision',
    name: 'Think it through',
    opening_question: 'What are you trying to decide?',
    followUps: ['What speaks for each way?', 'What would you tell a friend in your place?'],
  },
];

/**
 * Leaves the follow-up questions out, so a list of presets shows just the opening one.
 */
export const presets: ReflectionPreset[] = scripts.map(({ followUps: _, ...preset }) => preset);

/**
 * Returns the whole script with its follow-ups, unlike presets, and refuses an unknown key with
 * 422.
 */
export function presetNamed(key: string) {
  const script = scripts.find((one) => one.key === key);
  if (!script) throw new Refusal(422, 'There is no such check-in.');
  return script;
}

export function nextQuestion(session: ReflectionSession): string {
  const { opening_question, followUps } = presetNamed(session.preset.key);
  // No answers give the opening question, one gives followUps[0] and two give followUps[1]. From
  // the third answer on the list is used up, and the closing question repeats.
  const answers = answerCount(session);
  if (answers === 0) return opening_question;
  const question = followUps[answers - 1] ?? 'Is there anything to add? If not, end the page.';
  // The notice about fixed questions appears once, ahead of the first follow-up.
  return answers === 1 ? `${questionsAreFixed}\n\n${question}` : question;
}

const questionsAreFixed = 'My questions are fixed: on this server a script asks them.';

export function pageOf({ preset, turns }: ReflectionSession): string {
  // Only the user's turns are kept, in their order; without any, the page is the heading alone.
  const answers = turns.filter((turn) => turn.role === 'me').map((turn) => turn.content);
  const heading = `${preset.name}: your own answers, set into paragraphs by a script.`;
  return [heading, ...answers].join('\n\n');
}
