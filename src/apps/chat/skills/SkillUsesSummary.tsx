/*
 * Sums up how often a skill was used, in one of three forms: an invitation to try it, a panel with
 * bars and the latest uses, or a one-line link. The skill record and the screen decide the form,
 * so it shows before the uses have loaded. The first page of uses then fills in details, and a
 * failed read adds a retry message below the form.
 */
import { ChevronRight } from 'lucide-react';
import { Link } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { chatHandoffState } from '../shared/handoff.ts';
import { useSkillUses } from './client.ts';
import parts from './parts.module.css';
import {
  type ChatSkill,
  formatDayMonth,
  type SkillUses,
  savedKindLabel,
  skillPath,
} from './records.ts';
import { SkillUseList } from './SkillUseList.tsx';
import styles from './SkillUsesSummary.module.css';
import { WeeklyUseBars } from './WeeklyUseBars.tsx';

export function SkillUsesSummary({ skill, desktop }: { skill: ChatSkill; desktop: boolean }) {
  const read = useSkillUses(skill.name);
  // A count of zero goes before the screen size: an unused skill gets NotUsedYet on a desktop too.
  // With 3 uses, a desktop gets UsesPanel and any other screen UsesLink.
  const Summary = skill.total_uses === 0 ? NotUsedYet : desktop ? UsesPanel : UsesLink;
  return (
    <div className={styles.summary}>
      <Summary skill={skill} uses={read.data?.pages[0]} />
      {read.isError && (
        <ReadFailure action={{ label: 'Try again', run: read.refetch }}>
          Could not load uses.
        </ReadFailure>
      )}
    </div>
  );
}

interface SummaryProps {
  skill: ChatSkill;
  /** The first page, once it is loaded. */
  uses: SkillUses | undefined;
}

function NotUsedYet({ skill: { name, title } }: SummaryProps) {
  // The draft travels in the router's state and not in the address, and carries just the skill's
  // name and title.
  const state = chatHandoffState({ kind: 'draft', text: '', skill: { name, title } });
  return (
    <div className={styles.line}>
      <div className={styles.words}>
        <strong>Not used yet</strong>
        <span className={parts.note}>Chat will list each use here</span>
      </div>
      <Button asChild variant="ghost" size="sm">
        <Link to="/chat" state={state}>
          Try it
        </Link>
      </Button>
    </div>
  );
}

/**
 * Until the first page arrives, the bars are drawn from the skill's own weekly counts, without
 * axis or override mark, and the list gets an empty array. Of the loaded page, at most three uses
 * are passed on.
 */
function UsesPanel({ skill, uses }: SummaryProps) {
  return (
    <aside aria-label="Used" className={parts.card}>
      <div className={parts.row}>
        <strong>Used</strong>
        <span className={parts.note}>{skill.total_uses} last 8 weeks</span>
      </div>
      <WeeklyUseBars
        counts={skill.weekly_counts}
        firstWeek={uses?.first_week}
        overrideWeek={uses?.override_week}
      />
      <SkillUseList
        uses={uses?.uses.slice(0, 3) ?? []}
        showVersions={skill.source === 'override'}
      />
      <Link to={skillPath(skill.name, 'uses')} className={parts.link}>
        All uses ›
      </Link>
    </aside>
  );
}

function UsesLink({ skill, uses }: SummaryProps) {
  return (
    <Link to={skillPath(skill.name, 'uses')} className={styles.line}>
      <div className={styles.words}>
        <strong>Used {plural(skill.total_uses, 'time')}</strong>
        <span className={parts.note}>
          Last {formatDayMonth(skill.last_used_at)}
          {uses &&
            ` · ${uses.items_saved} ${savedKindLabel(uses.saved_kind, uses.items_saved)} saved`}
        </span>
      </div>
      <WeeklyUseBars counts={skill.weekly_counts} small />
      <ChevronRight size={16} aria-hidden="true" />
    </Link>
  );
}
