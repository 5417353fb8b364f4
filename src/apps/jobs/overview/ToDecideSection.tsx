/*
 * Shows the roles waiting for a decision, one row per company, in a wide table or a narrow short
 * list. The groups come from the overview, pass through useAtRest to steady them on screen, and
 * are then cut to the number that useGrowingList allows. The totals come straight from the
 * overview, so they do not wait for the groups to settle.
 */
import { Link } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { useAtRest } from '#/ui/page/rest.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import look from '../jobs.module.css';
import type { JobsOverview } from '../records.ts';
import { moreToDecideText } from './overviewTexts.ts';
import styles from './ToDecide.module.css';
import { ToDecideRow } from './ToDecideRow.tsx';

/**
 * Each text doubles as its React key, so no two may be equal. The heading row is hidden from
 * screen readers and appears only in the wide layout.
 */
const columns = ['Company and role', 'Fit', 'Pay · 40 to 130k', 'Place', 'Flags'];

export function ToDecideSection({ overview, isWide }: { overview: JobsOverview; isWide: boolean }) {
  // The total counts companies and may be larger than the number of groups, so the link to the
  // rest depends on it and not on the length of the list.
  const { to_decide: newest, to_decide_company_total: total, not_judged_count } = overview;
  // Each decision sorts the companies anew, and may put another role in the place of the decided one.
  const { atRest: groups, area } = useAtRest(newest);
  // A narrow screen gets at most three rows: 8 groups give 3, and 2 groups give 2. A wide one may
  // grow to the full list.
  const { shown, end } = useGrowingList(isWide ? groups.length : Math.min(3, groups.length));
  return (
    <section
      ref={area}
      className={classes(look.stack, isWide && styles.board)}
      aria-label="To decide"
    >
      <div className={look.spread}>
        <h2 className={look.heading}>To decide</h2>
        <span className={styles.hint}>Best fit first · one per company</span>
      </div>
      {groups.length === 0 ? (
        <p className={look.subtle}>
          No roles to decide. Paste an advert link or name a company above.
        </p>
      ) : (
        <div className={isWide ? styles.rows : look.stack}>
          {isWide && (
            <div className={classes(styles.columns, styles.hint)} aria-hidden="true">
              {columns.map((column) => (
                <span key={column}>{column}</span>
              ))}
            </div>
          )}
          {groups.slice(0, shown).map((group) => (
            <ToDecideRow
              key={group.company.uuid}
              group={group}
              profile={overview.profile}
              isWide={isWide}
            />
          ))}
          {end}
        </div>
      )}
      {!isWide && total > 3 && (
        <Link className={look.link} to="/jobs/roles">
          {moreToDecideText(groups, total)}
        </Link>
      )}
      {not_judged_count > 0 && (
        <p className={look.subtle}>
          {plural(not_judged_count, 'role is', 'roles are')} not judged yet.{' '}
          <ChatPromptLink
            send
            text="Judge my saved roles that have not been judged against my flags yet, and judge their companies too."
          >
            Judge them
          </ChatPromptLink>
        </p>
      )}
    </section>
  );
}
