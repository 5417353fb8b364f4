/*
 * Shows the start page of Jobs from a single overview read, and swaps it for search results as
 * soon as the search box holds text. JobsOverviewPage owns the typed text and the screen width,
 * and passes the loaded data down. The panels below derive what they show from that data and keep
 * no copy of it. The width decides where the role figures go and whether the "Going for" cards
 * appear.
 */
import { memo, useDeferredValue, useState } from 'react';
import { dotted } from '#/ui/kit/texts.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { CalloutLink } from '#/ui/page/CalloutLink.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { CompanySearchBox, FindResults } from '../FindResults.tsx';
import { JobsLoadState } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { rolePath } from '../paths.ts';
import { RoleCard } from '../RoleCard.tsx';
import { useJobsOverview } from '../reads.ts';
import { type JobsOverview, lookingModes, standingLabels } from '../records.ts';
import { ShelfTotalsBar, Totals } from '../Totals.tsx';
import { namesOf } from '../texts.ts';
import styles from './JobsOverviewPage.module.css';
import { dueStepsText } from './overviewTexts.ts';
import { ToDecideSection } from './ToDecideSection.tsx';

/** What needs the user's attention today, the roles to decide on, and links to the rest of Jobs. */
export function JobsOverviewPage() {
  const overview = useJobsOverview();
  const isWide = useWideScreen();
  const [typed, setTyped] = useState('');
  // Deferred, so the search box keeps up with typing while the results follow. Trimmed first, so
  // typing just spaces leaves the overview in place.
  const text = useDeferredValue(typed.trim());
  // Undefined during a search and until the overview has loaded; the banner and the figures at the
  // top are left out in both cases.
  const shown = text ? undefined : overview.data;
  return (
    <JobsPageFrame wide>
      {shown && (
        <div className={styles.top}>
          <NeedsYouBanner today={shown.today} />
          {isWide && <RoleFiguresPanel figures={shown.figures} />}
        </div>
      )}
      <CompanySearchBox value={typed} onChange={setTyped} />
      {text && <FindResults text={text} />}
      {/* Hidden, not unmounted, so that what was open stays open when the search box is cleared. */}
      <div hidden={text !== ''} className={styles.overview}>
        <JobsLoadState read={overview}>
          {(data) => <Overview overview={data} isWide={isWide} />}
        </JobsLoadState>
      </div>
    </JobsPageFrame>
  );
}

/**
 * The page renders again on each typed character. With memo, this part is skipped as long as the
 * overview object and the width stay the same, so the overview must be passed on as it is and not
 * copied on the way.
 */
const Overview = memo(function Overview(props: { overview: JobsOverview; isWide: boolean }) {
  const { overview, isWide } = props;
  const { companies, profile } = overview;
  // A mode that lookingModes doesn't know falls back to the text for open, instead of leaving a
  // gap in the line.
  const looking = lookingModes[profile.looking] ?? lookingModes.open;
  // On a wide screen the figures stand beside the banner above the search box, and on a narrow one
  // they come first here, so they are never drawn twice.
  return (
    <>
      {!isWide && <RoleFiguresPanel figures={overview.figures} />}
      <ToDecideSection overview={overview} isWide={isWide} />
      {isWide && overview.going_for.length > 0 && <GoingFor overview={overview} />}
      <div className={look.pair}>
        <Panel name="Companies" href="/jobs/companies" value={companies.all}>
          <ShelfTotalsBar totals={companies} />
        </Panel>
        <Panel name="What I'm looking for" href="/jobs/looking-for">
          <p className={look.subtle}>
            {dotted(profile.headline, namesOf(profile.places), looking)}
          </p>
        </Panel>
      </div>
    </>
  );
});

/**
 * Names one job, the first in today.due, and leaves the rest to the text of dueStepsText. With
 * nothing due there is no banner; a job with an empty next_action is announced as "Next step".
 */
function NeedsYouBanner({ today }: Pick<JobsOverview, 'today'>) {
  const job = today.due[0]?.job;
  if (!job) return null;
  return (
    <CalloutLink
      to={rolePath(job.uuid)}
      label="Needs you"
      message={<b>{dotted(job.next_action || 'Next step', job.company_name)}</b>}
      action={dueStepsText(today)}
    />
  );
}

/**
 * The order here is the order of the totals. The closed roles are not in it, since their label
 * depends on the figures.
 */
const figureColors = [
  ['to_decide', 'fgSubtle'],
  ['going_for', 'primary'],
  ['sent', 'info'],
  ['in_talks', 'success'],
] as const;

function RoleFiguresPanel({ figures }: Pick<JobsOverview, 'figures'>) {
  // The pair "sent" and "info", for example, gives the label standingLabels.sent, the count
  // figures.sent and the color var(--color-info).
  const open = figureColors.map(([standing, color]) => ({
    name: standingLabels[standing],
    value: figures[standing],
    color: `var(--color-${color})`,
  }));
  // Closed roles are called "Passed" only when all_closed_passed says so, and "Closed" otherwise.
  // They get no color of their own here.
  const closed = { name: figures.all_closed_passed ? 'Passed' : 'Closed', value: figures.closed };
  return (
    <Panel name="Roles · last 30 days" href="/jobs/roles" value={figures.total}>
      <Totals counts={[...open, closed]} />
    </Panel>
  );
}

/**
 * The caller checks that there is at least one role, so the heading never stands above an empty
 * list.
 */
function GoingFor({ overview: { going_for, profile } }: { overview: JobsOverview }) {
  // The hook gets the full length and returns how many cards to draw now, with an element to put
  // after them. That element has to stay below the cards.
  const { shown, end } = useGrowingList(going_for.length);
  return (
    <section className={look.stack} aria-label="Going for">
      <h2 className={look.heading}>Going for</h2>
      <div className={styles.cards}>
        {going_for.slice(0, shown).map((job) => (
          <RoleCard key={job.uuid} job={job} profile={profile} showStanding />
        ))}
      </div>
      {end}
    </section>
  );
}
