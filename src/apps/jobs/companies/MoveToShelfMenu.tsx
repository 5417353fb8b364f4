/*
 * Offers the interest levels as a menu and moves the given companies to the chosen one in a single
 * mutation. It serves one row as well as a whole section, and shows a failed move right below its
 * button.
 */
import { useIsBusy } from '#/api/waiting.ts';
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { useMoveCompanies } from '../client.ts';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { interestLevels, type ListedCompany } from '../records.ts';
import styles from './MoveToShelfMenu.module.css';

interface MoveToShelfMenuProps {
  companies: readonly Pick<ListedCompany, 'uuid' | 'shelf'>[];
  label?: string;
  /**
   * Puts a tick beside the matching level, which can still be chosen. Without it no level is
   * ticked, as for a whole section.
   */
  current?: CompanyShelf;
}

export function MoveToShelfMenu({ companies, label = 'Move', current }: MoveToShelfMenuProps) {
  // The source joins the label and the uuids: 'Move' with companies a and b gives 'Move a,b'. It
  // changes whenever either of them does.
  const move = useMoveCompanies({ source: `${label} ${companies.map(({ uuid }) => uuid)}` });
  return (
    <div className={styles.move}>
      <Menu
        trigger={
          <button
            type="button"
            className={styles.trigger}
            disabled={companies.length === 0}
            aria-busy={useIsBusy(move)}
          >
            <span>{label}</span> <span aria-hidden="true">⌄</span>
          </button>
        }
      >
        {interestLevels.map(({ value, label, meaning }) => (
          <MenuItem
            key={value}
            onSelect={() => move.mutate(companies.map((company) => [company, { shelf: value }]))}
          >
            <span className={look.tight}>
              {value === current ? `${label} ✓` : label}{' '}
              <span className={styles.meaning}>{meaning}</span>
            </span>
          </MenuItem>
        ))}
      </Menu>
      <SaveFailureLine saving={move}>Could not move companies. Try again.</SaveFailureLine>
    </div>
  );
}
