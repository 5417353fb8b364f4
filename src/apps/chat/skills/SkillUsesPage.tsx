/*
 * Shows where a skill was used: totals with weekly bars on top, then the uses, loaded page by
 * page. The pages are flattened into one list in which each use id appears once. A repeated id
 * keeps its first position but takes the later record, as a Map does.
 */
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useSkill, useSkillUses } from './client.ts';
import parts from './parts.module.css';
import { type SkillUses, savedKindLabel, skillPath } from './records.ts';
import { SkillFrame, useSkillName } from './SkillFrame.tsx';
import { SkillUseList } from './SkillUseList.tsx';
import styles from './SkillUsesPage.module.css';
import { WeeklyUseBars } from './WeeklyUseBars.tsx';

export function SkillUsesPage() {
  const name = useSkillName();
  // Supplies only the title and the source. The uses do not wait for it: until it arrives the link
  // reads "Skill" and the version labels are left out.
  const skill = useSkill(name).data;
  const uses = useSkillUses(name);
  const narrow = useNarrowScreen();
  return (
    <SkillFrame title={skill?.title} narrow>
      {!narrow && (
        <div>
          <Link to={skillPath(name)} className={parts.link}>
            ‹ {skill?.title ?? 'Skill'}
          </Link>
        </div>
      )}
      <PageHeader eyebrow={skill?.title} title="Where it was used" />
      <Loaded read={uses} loading="Loading uses…" failed="Could not load uses." canRetry>
        {({ pages }) => (
          <>
            {pages[0] && <Totals uses={pages[0]} />}
            <SkillUseList
              uses={withoutRepeats(pages)}
              showVersions={skill?.source === 'override'}
            />
          </>
        )}
      </Loaded>
      {uses.hasNextPage && (
        <Button variant="ghost" busy={uses.isFetchingNextPage} onClick={() => uses.fetchNextPage()}>
          {uses.isFetchingNextPage ? 'Loading…' : 'more ›'}
        </Button>
      )}
    </SkillFrame>
  );
}

/** A new use moves the last one of each page to the next. */
const withoutRepeats = (pages: SkillUses[]) => [
  ...new Map(pages.flatMap(({ uses }) => uses.map((use) => [use.id, use] as const))).values(),
];

/**
 * Takes its figures from the first page alone and does not add up the rows, so they do not grow as
 * more pages are loaded. A null override_uses leaves its line out, whereas 0 is still shown as a
 * count.
 */
function Totals({ uses }: { uses: SkillUses }) {
  return (
    <div className={parts.card}>
      <div className={styles.totals}>
        <p>
          <strong>{uses.total_uses}</strong> uses
        </p>
        <p>
          <strong>{uses.items_saved}</strong> {savedKindLabel(uses.saved_kind, uses.items_saved)}{' '}
          saved
        </p>
        {uses.override_uses !== null && (
          <p>
            <strong>{uses.override_uses}</strong> with your override
          </p>
        )}
      </div>
      <WeeklyUseBars
        counts={uses.weekly_counts}
        firstWeek={uses.first_week}
        overrideWeek={uses.override_week}
      />
    </div>
  );
}
