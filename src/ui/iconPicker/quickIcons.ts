/**
 * Holds six icon references for each context and derives the type of the contexts from the keys,
 * so a new list extends the type by itself. `satisfies` checks the lists but keeps the exact keys.
 */
export type IconContext = keyof typeof quickIconsByContext;

/** The icons offered directly in an icon field, by what the icon is for. */
export const quickIconsByContext = {
  feelings: icons('frown meh angry circle-alert wind smile'),
  health: icons('activity bone brain thermometer waves battery'),
  drinks: icons('bottle-wine glass-water coffee cup-soda droplet milk'),
  notes: [...icons('file-text book-open lightbulb bookmark'), 'emoji:1f4dd', 'emoji:1f525'],
  chat: [...icons('folder briefcase code rocket lightbulb'), 'emoji:1f916'],
  issues: icons('square-check bug bookmark flag network wrench'),
  time: icons('briefcase code book-open dumbbell coffee timer'),
  wallet: icons('landmark wallet credit-card piggy-bank utensils plane'),
  dashboard: icons('star heart briefcase plane sprout graduation-cap'),
  default: [...icons('folder file-text star heart rocket'), 'emoji:1f525'],
} satisfies Record<string, string[]>;

/**
 * The object above calls this while the module loads, which works because function declarations
 * are hoisted. Names need exactly one space between them.
 */
function icons(names: string): string[] {
  return names.split(' ').map((name) => `icon:${name}`);
}
