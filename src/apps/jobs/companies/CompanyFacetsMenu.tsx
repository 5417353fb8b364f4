/*
 * Draws a popover of checkboxes, one group per facet, from the counts and the chosen values its
 * parent passes in. It keeps only the open state itself: a tick goes out through the callback, and
 * the new choice comes back as props. The rows come from the resting copy of the facets rather
 * than from the live prop.
 */
import { useState } from 'react';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import look from '../jobs.module.css';
import { type CompaniesPage, type Facet, keysOf } from '../records.ts';
import styles from './CompanyFacetsMenu.module.css';

interface CompanyFacetsMenuProps {
  facets: CompaniesPage['facets'];
  chosen: Record<Facet, string[]>;
  /**
   * The last argument is the new state of the checkbox, so the parent is told to add or remove the
   * value and need not work it out.
   */
  onToggle: (facet: Facet, value: string, on: boolean) => void;
}

/**
 * These keys decide which facets get a group, and in what order.
 */
const headings = { place: 'Place', work_mode: 'Work mode' };

export function CompanyFacetsMenu({ facets, chosen, onToggle }: CompanyFacetsMenuProps) {
  const [open, setOpen] = useState(false);
  // The most frequent values come first, and each tick changes the counts.
  const { atRest, area } = useAtRest(facets);

  // Chosen values that no company on this shelf has are listed too, so that they can be cleared.
  const valuesOf = (facet: Facet) => [
    ...atRest[facet],
    ...[...new Set(chosen[facet])]
      .filter((value) => !atRest[facet].some((offered) => offered.value === value))
      .map((value) => ({ value, count: 0 })),
  ];

  // If the resting places are Oslo with 3 and the chosen ones are Oslo, Bergen, Bergen, the rows
  // read "Oslo · 3" and "Bergen · 0". The Set matters because the value is also the React key,
  // which must be unique within a group.
  return (
    <div className={styles.menu}>
      <Popover
        open={open}
        onOpenChange={setOpen}
        title="Place and work mode"
        hideTitle
        asSheet={false}
        align="end"
        className={styles.groups}
        trigger={
          <Button variant="link" size="sm">
            Place · mode ⌄
          </Button>
        }
      >
        <div ref={area}>
          {keysOf(headings).map((facet) => (
            <fieldset key={facet}>
              <legend className={look.heading}>{headings[facet]}</legend>
              {valuesOf(facet).map(({ value, count }) => (
                <Checkbox
                  key={value}
                  name={facet}
                  value={value}
                  label={`${value} · ${count}`}
                  checked={chosen[facet].includes(value)}
                  onChange={(on) => onToggle(facet, value, on)}
                />
              ))}
            </fieldset>
          ))}
        </div>
      </Popover>
    </div>
  );
}
