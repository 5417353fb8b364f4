/*
 * Turns pasted text into a recipe draft without storing anything. Lines are cleaned first, then
 * read once from top to bottom while the latest heading is remembered.
 */
import type { ImportedRecipe } from '#/apps/kitchen/recipes/records.ts';

type Section = 'ingredients' | 'instructions';

/** Splits notes into a name, ingredients and steps: by their headings, or else by the form of each line. */
export function recipeOfNotes(notes: string): ImportedRecipe {
  // A line such as "## Method" becomes "Method", blank lines go, and the first line left is the
  // name.
  const [name = '', ...lines] = notes
    .split('\n')
    .map((line) => line.replace(/^\s*#*/, '').trim())
    .filter(Boolean);
  const recipe: ImportedRecipe = {
    name,
    creator_name: null,
    description: null,
    servings: null,
    prep_time_minutes: null,
    cook_time_minutes: null,
    source_url: null,
    ingredients: [],
    instructions: [],
  };
  // With an ingredients heading, loose lines above the first heading form the description; without
  // one, they are sorted by form.
  const hasHeadings = lines.some((line) => sectionHeadedBy(line) === 'ingredients');
  let section: Section | undefined;
  for (const line of lines) {
    const heading = sectionHeadedBy(line);
    const servings = /^(?:serves|servings:?) (\d{1,3})$/i.exec(line)?.[1];
    const source = /^source: (https?:\/\/\S+)$/i.exec(line)?.[1];
    // The order decides: headings, servings and source are recognised in any section before a line
    // counts as content.
    if (heading) section = heading;
    else if (servings) recipe.servings = Number(servings);
    else if (source) recipe.source_url = source;
    else if (line === lines[0] && /^by /i.test(line)) recipe.creator_name = line.slice(3);
    else if (hasHeadings && !section)
      recipe.description = `${recipe.description ?? ''} ${line}`.trim();
    else recipe[sectionOf(line, section)].push(line.replace(listMark, ''));
  }
  return recipe;
}

/**
 * The space after the mark is required, so "1. Chop" loses its number but "1.5 kg flour" keeps it.
 */
const listMark = /^(?:[-*•]|\d+[.)])\s+/;

function sectionHeadedBy(line: string): Section | undefined {
  if (/^ingredients:?$/i.test(line)) return 'ingredients';
  return /^(method|steps|instructions|directions):?$/i.test(line) ? 'instructions' : undefined;
}

function sectionOf(line: string, under: Section | undefined): Section {
  // A numbered line is a step even under the ingredients heading.
  if (under === 'instructions' || /^\d+[.)]\s/.test(line)) return 'instructions';
  const isListedOrMeasured = /^[-*•\d¼½¾]/.test(line);
  // Without a heading, more than four words make a sentence: "Heat the oil in a pan" is a step,
  // "Salt" an ingredient. A leading bullet, digit or fraction overrules this.
  const isSentence = /[.!]$/.test(line) || (!under && line.split(' ').length > 4);
  return isSentence && !isListedOrMeasured ? 'instructions' : 'ingredients';
}
