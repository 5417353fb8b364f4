/*
 * Gives first answers to four everyday requests. Three of them read no data: they send fixed
 * questions or a table to fill in, and the talk goes on from what the user writes back. Only the
 * cooking reply uses services, to match the saved recipes with the stock.
 */
import { Kitchen } from '../../kitchen/kitchen.ts';
import { call, type Script, say, think } from '../script.ts';

export const planWeek: Script = {
  example: 'Help me plan my week',
  // Matches "my week" and "the week" only, so planning a day or a month is not taken up here.
  fits: ({ text }) => /\bplan (my|the) week\b/i.test(text),
  *reply() {
    yield think('A plan needs the fixed points first, then what matters most, then the room left.');
    yield say(`Three short answers are enough to begin:

1. **What is fixed?** Appointments, shifts, anything with a time.
2. **What must be done by Friday?** Three things at most.
3. **When are you at your best?** The hardest task goes there.

What does your week hold?`);
  },
};

export const decide: Script = {
  example: 'Help me make a decision',
  fits: ({ text }) => /\b(make a decision|help me decide)\b/i.test(text),
  // The empty cells are for the user to fill in, and nothing is saved.
  *reply() {
    yield think('Options and priorities belong side by side. A table shows where they differ.');
    yield say(`Fill this in as far as you can:

| | Option A | Option B |
| --- | --- | --- |
| What it costs | | |
| What it gives you | | |
| How hard it is to undo | | |

Which of the three rows matters most to you?`);
  },
};

/** Uses the real data of the kitchen. */
export const cookTonight: Script = {
  example: 'What can I cook tonight?',
  fits: ({ text }) => /\b(what can i cook|cook tonight)\b/i.test(text),
  *reply({ services, owner }) {
    yield think('The recipes that the stock covers come first, then those that lack little.');
    // Worked out before the step, because the step and the message both use the same list.
    const { cookable, almost_cookable } = new Kitchen(services, owner).cookbook.suggestions(
      undefined,
    );
    // Recipes that can be cooked now fill the four places first: with three of them and five that
    // lack something, one of the five is shown.
    const ideas = [...cookable, ...almost_cookable].slice(0, 4).map((idea) => ({
      name: idea.recipe_name,
      missing: idea.missing_ingredients.map(({ ingredient_name }) => ingredient_name).join(', '),
    }));
    yield call('get_kitchen', {}, () => ({ output: { recipes: ideas } }));
    // Nothing missing means an empty text, which selects "everything is there".
    const lines = ideas.map(
      ({ name, missing }) =>
        `- **${name}**: ${missing ? `you would need ${missing}` : 'everything is there'}.`,
    );
    yield say(
      lines.length > 0
        ? `From your recipes and your stock:\n\n${lines.join('\n')}`
        : 'No recipe of yours comes near what is in stock. Grocery is where to add both.',
    );
  },
};

export const findRecipe: Script = {
  example: 'Help me find a recipe',
  // Asks for wishes without looking at the saved recipes, unlike the cooking reply above.
  fits: ({ text }) => /\bfind a recipe\b/i.test(text),
  *reply() {
    yield think('Mood, time and company narrow it down quickly.');
    yield say(`Tell me a little more:

1. **Something light, or something warming?**
2. **How much time is there?** Twenty minutes, or a slow afternoon.
3. **For how many?**

What do you feel like cooking?`);
  },
};
