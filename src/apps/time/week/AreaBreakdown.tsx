import { ChevronRight } from 'lucide-react';
import { classes } from '#/ui/kit/classes.ts';
import { FoldingRow } from '../FoldingRow.tsx';
import { formatTracked } from '../formats.ts';
import type { TimeReport } from '../records.ts';
import { CategoryMark } from '../TimeCategoryLabel.tsx';
import styles from '../time.module.css';
import week from './week.module.css';
import type { AreaGroup } from './week.ts';

export function AreaBreakdown({ groups, report }: { groups: AreaGroup[]; report: TimeReport }) {
  const line = ({ area, label, seconds }: Omit<AreaGroup, 'id' | 'activities'>) => (
    <>
      <CategoryMark category={area} />
      <span className={styles.text}>{label}</span>
      <span className={styles.muted}>
        {Math.round((100 * seconds) / Math.max(1, report.total_seconds))}%
      </span>
      <span className={week.time}>{formatTracked(seconds)}</span>
    </>
  );
  return (
    <ul className={classes(styles.list, styles.ruled)}>
      {groups.map((group) => (
        <FoldingRow
          key={group.id}
          head={
            <>
              <ChevronRight size={16} className={styles.chevron} />
              {line(group)}
            </>
          }
        >
          <ul
            className={classes(styles.list, week.unfiled)}
            aria-label={`${group.label} activities`}
          >
            {group.activities.map(({ id, label, seconds }) => (
              <li key={id} className={styles.row}>
                <span className={styles.text}>{label}</span>
                <span className={week.time}>{formatTracked(seconds)}</span>
              </li>
            ))}
          </ul>
        </FoldingRow>
      ))}
      {report.unsorted_seconds > 0 && (
        <li className={classes(styles.row, week.unfiled)}>
          {line({ area: undefined, label: 'Not filed', seconds: report.unsorted_seconds })}
        </li>
      )}
    </ul>
  );
}
