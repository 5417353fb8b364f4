import { skillNamed } from '../question.ts';
import { type Asked, call, type Moves, type Script, say, think } from '../script.ts';
import { companyCardScripts } from './companyCards.ts';
import { readFiles } from './files.ts';
import { saveFollowUp } from './followUp.ts';
import { healthScripts } from './health.ts';
import { jobScripts } from './jobs.ts';
import { longWait } from './longWait.ts';
import { writePage } from './notes.ts';
import { shoppingScripts } from './shopping.ts';
import { makeSkill } from './skill.ts';
import { cookTonight, decide, findRecipe, planWeek } from './starters.ts';
import { recordExpense } from './wallet.ts';
import { recommendTitles } from './watch.ts';

/** The first one that fits a message replies to it. */
// biome-ignore format: one a line, so that two branches can each add one.
const scripts: readonly Script[] = [
  ...shoppingScripts,
  ...healthScripts,
  writePage,
  makeSkill,
  saveFollowUp,
  ...jobScripts,
  ...companyCardScripts,
  recordExpense,
  recommendTitles,
  planWeek,
  decide,
  cookTonight,
  findRecipe,
  longWait,
  readFiles,
];

export const scriptNote = '*A script wrote this reply: the small server has no language model.*';

/** The whole reply to a message: reads the selected skill, plays the script, and says that it is one. */
export function* movesFor(asked: Asked, given?: Pick<Script, 'reply'>): Moves {
  if (asked.skill) {
    const { body, ...skill } = skillNamed(asked.services, asked.owner, asked.skill);
    const path = `/data/ostrel/skills/${skill.name}/SKILL.md`;
    yield call('read', { path }, () => ({ output: body, skill: { ...skill, picked: true } }));
  }
  const script = given ?? scripts.find((one) => one.fits(asked));
  yield* script ? script.reply(asked) : whatScriptsCanDo();
  yield say(scriptNote);
}

function* whatScriptsCanDo(): Moves {
  yield think('No script fits these words. The useful answer is a list of those that exist.');
  const examples = scripts.flatMap(({ example }) => (example ? `- ${example}` : []));
  yield say(
    `I have no answer to that. These are the things I can do here:\n\n${examples.join('\n')}`,
  );
  yield say('Attach a file, and I tell you what the server found in it.');
}
