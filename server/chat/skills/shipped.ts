/*
 * Holds the texts of the skills that every user starts with, as plain data. shippedVersions() in
 * skills.ts turns the `texts` of a skill into dated versions, and Skills lays a user's overrides
 * over them. Shopping is the one skill here with two texts, which gives the comparison and merging
 * of a newer text something to work on. To ship a change, a text is appended and the older ones
 * stay as they are, since overrides are merged against them.
 */
import type { SkillText } from '#/apps/chat/skills/records.ts';

/**
 * The body is left out because it differs by version, whereas title and description are shared:
 * changing them here also changes how older shipped versions are shown.
 */
export interface ShippedSkill extends Omit<SkillText, 'body'> {
  /**
   * A user's stored versions are found under this name. After a renaming, an override would no
   * longer meet its shipped text and would lose its base. It should also be a form that
   * skillNameOf() can produce, or an imported file could not reach it.
   */
  name: string;
  /**
   * Reported as the skill's `app`; skills that aren't in this list report 'chat'.
   */
  app: string;
  /** Oldest first, dated relative to the first start of the server. */
  texts: { daysAgo: number; body: string; change_note?: string }[];
}

/**
 * Builds both shopping texts from one template, so that they differ in nothing but the inserted
 * lines. The argument follows "here." directly and so has to begin with a line break; with '' the
 * older text comes out unchanged. An edit to the template alters both texts, including the base of
 * existing overrides. The sample override also searches this text for "the list.", and would lose
 * its extra line if those words went.
 */
const shoppingText = (lookingUp: string) => `# Before looking

- Ask what the thing is for, and what it may cost.
- Check whether something like it is already on the list.

# Looking

- Find three options at most, from shops that deliver here.${lookingUp}
- Say what each is worse at, not only what it is good at.

# Afterwards

- Save the options with the thing.
- Recommend one, in one sentence.`;

/** The skills that come with the server. */
export const shippedSkills: readonly ShippedSkill[] = [
  {
    name: 'shopping',
    app: 'shopping',
    title: 'Shopping',
    description: 'Use when something is to be bought and options or prices have to be compared.',
    texts: [
      { daysAgo: 70, body: shoppingText('') },
      {
        daysAgo: 0,
        body: shoppingText(
          '\n- Count delivery into every price.\n- Note the day on which a price was seen.',
        ),
        change_note: 'Prices now include delivery and carry their day.',
      },
    ],
  },
  {
    name: 'tailor-cv',
    app: 'jobs',
    title: 'Tailor a CV',
    description: 'Use when a CV is to be shortened or fitted to one role.',
    texts: [
      {
        daysAgo: 70,
        body: `1. Read the role, and name the three things that it asks for most.
2. Move the work that shows these to the top.
3. Cut whatever is older than ten years, unless it is one of the three.
4. Keep to two pages.

**Never add** what the CV does not already say.`,
      },
    ],
  },
  {
    name: 'write-cover-letter',
    app: 'jobs',
    title: 'Write a cover letter',
    description: 'Use when an application needs a letter.',
    texts: [
      {
        daysAgo: 70,
        body: `Write four short paragraphs:

1. Why this company, from something that it really does.
2. One piece of past work that fits the role, with its result.
3. What would be new, and why that is welcome.
4. When a start is possible.

Stay under 250 words, in the language of the advertisement.`,
      },
    ],
  },
  {
    name: 'prepare-for-a-talk',
    app: 'jobs',
    title: 'Prepare for a talk',
    description: 'Use when an interview or a talk about pay is coming up.',
    texts: [
      {
        daysAgo: 70,
        body: `- Read the role and the notes on its company first.
- List the five likeliest questions, each with one true story that answers it.
- For pay, settle three figures: the first ask, the hope, and the least.
- End with two questions to ask them.`,
      },
    ],
  },
  {
    name: 'cook-from-stock',
    app: 'grocery',
    title: 'Cook from stock',
    description: 'Use when a meal is to be made of what is in the kitchen.',
    texts: [
      {
        daysAgo: 70,
        body: `- Read the stock, and begin with what has to be used first.
- Prefer a saved recipe to a new one.
- Offer two meals: one of twenty minutes, one for a free evening.
- Say what is missing, and what could stand in for it.`,
      },
    ],
  },
  {
    name: 'read-flare-history',
    app: 'symptoms',
    title: 'Read a flare history',
    description: 'Use when the question is what sets a symptom off, or what has helped.',
    texts: [
      {
        daysAgo: 70,
        body: `- Read the episodes of the last ninety days, with sleep and remedies beside them.
- Give counts, not impressions: "five of seven", never "often".
- Say so when there are too few episodes to tell.

> Describe what was recorded. A diagnosis is a doctor's to make.`,
      },
    ],
  },
  {
    name: 'check-a-savings-goal',
    app: 'wallet',
    title: 'Check a savings goal',
    description: 'Use when the question is whether a goal will be reached in time.',
    texts: [
      {
        daysAgo: 70,
        body: `- Take what was really put aside in the last three months, not what was planned.
- Say in which month the goal is reached at that pace.
- If that is too late, give the monthly amount that would be enough.`,
      },
    ],
  },
];
