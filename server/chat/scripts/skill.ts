/*
 * Saves the user's wish as a new skill. The text after the colon is the task, from which the
 * title, the name, the description and the instructions are all derived. The name is settled
 * before the step starts, because the step shows it and the link is built from it.
 */
import { skillPath } from '#/apps/chat/skills/records.ts';
import { capitalised } from '#/ui/kit/texts.ts';
import { excerpt } from '../chats.ts';
import { call, type Script, say, think } from '../script.ts';
import { Skills, skillNameOf } from '../skills/skills.ts';

const wish = /^make this a skill:\s*(\S.*)/is;

/** Really saves a skill, which puts the user's own words into a simple template. */
export const makeSkill: Script = {
  example: 'Make this a skill: pack for a weekend away',
  fits: ({ text }) => wish.test(text),
  *reply({ services, owner, text }) {
    // The closing full stop is dropped because the instructions add their own.
    const task = (wish.exec(text)?.[1] ?? '').trim().replace(/\.$/, '');
    const title = excerpt(capitalised(task), 60) || 'New skill';
    const skills = new Skills(services, owner);
    const wanted = skillNameOf(title) || 'skill';
    let name = wanted;
    // Looks for a free name, so that no existing skill is replaced: if "pack" is taken it tries
    // "pack-2", then "pack-3".
    for (let count = 2; skills.find(name); count += 1) name = `${wanted}-${count}`;

    yield think('A skill needs a title, a sentence on when to use it, and instructions.');
    yield call('save_skill', { name, title }, () => {
      // The description holds a shortened task, while the body below keeps it in full.
      const description = `Use when I ask for this: ${excerpt(task, 900)}`;
      const body = `${task}.\n\n1. Ask for whatever is missing.\n2. Do it.\n3. Say what was done.`;
      skills.save(name, { title, description, body }, { author: 'chat' });
      return {
        output: { name, title },
        item: { kind: 'skill', action: 'created', id: name, title, href: skillPath(name) },
      };
    });
    yield say(`I saved **${title}** as a skill. It holds little more than your words: edit it.`);
  },
};
