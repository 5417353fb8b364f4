/*
 * Renders one recipe suggestion as a list item: the name links to the recipe, a line beneath gives
 * the due date, the serving cost and what is missing, and a button leads to the next step. It
 * yields an `li`, so the caller has to supply the list around it. `ready` picks the button's
 * target: `/cook` below the recipe's path, or the `#missing` anchor on its page.
 */
import { Link } from 'react-router';
import { useToday } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { dueInWords } from '../days.ts';
import { type RecipeSuggestion, recipePage, servingCostText } from '../recipes/records.ts';
import styles from './today.module.css';

export function CookingIdeaRow({ idea, ready }: { idea: RecipeSuggestion; ready: boolean }) {
  const { recipe_name: name, earliest_expiry: due } = idea;
  const page = recipePage(idea.recipe_uuid);
  const today = useToday();
  // With nothing missing, the join gives an empty string, so `needs && …` never produces a bare
  // "Needs". Rice and leeks missing gives "Needs rice, leeks".
  const needs = idea.missing_ingredients.map((missing) => missing.ingredient_name).join(', ');
  return (
    <li>
      <div className={rows.sectionRowMain}>
        <Link to={page} className={classes(rows.sectionRowTitle, rows.sectionRowLink)}>
          {name}
        </Link>
        <span className={rows.sectionRowMeta}>
          {due && <span className={styles.due}>Uses food due {dueInWords(due, today)}</span>}
          <PartsLine parts={[servingCostText(idea), needs && `Needs ${needs}`]} />
        </span>
      </div>
      <Button asChild variant="ghost" size="sm">
        <Link
          to={ready ? `${page}/cook` : `${page}#missing`}
          aria-label={ready ? `Cook ${name}` : `Shop for ${name}`}
        >
          {ready ? 'Cook' : 'Shop for it'}
        </Link>
      </Button>
    </li>
  );
}
