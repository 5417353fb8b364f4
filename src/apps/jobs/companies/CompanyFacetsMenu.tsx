import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { useAtRest } from '#/ui/page/rest.ts';
import look from '../jobs.module.css';
import { type CompaniesPage, type Facet, keysOf } from '../records.ts';
import styles from './CompanyFacetsMenu.module.css';

interface CompanyFacetsMenuProps {
  facets: CompaniesPage['facets'];
  chosen: Record<Facet, string[]>;
  onToggle: (facet: Facet, value: string, on: boolean) => void;
}

const headings = { place: 'Place', work_mode: 'Work mode' };

export function CompanyFacetsMenu({ facets, chosen, onToggle }: CompanyFacetsMenuProps) {
  const [open, setOpen] = useState(false);
  // The most frequent values come first, and each tick changes the counts.
  const { atRest, area } = useAtRest(facets);
  const menu = useRef<HTMLDivElement>(null);
  const close = useEffectEvent(() => setOpen(false));
  useEffect(() => {
    if (!open) return;
    const listening = new AbortController();
    const isOutside = ({ target }: Event) => !menu.current?.contains(target as Node);
    document.addEventListener('pointerdown', (event) => isOutside(event) && close(), listening);
    document.addEventListener('keydown', ({ key }) => key === 'Escape' && close(), listening);
    return () => listening.abort();
  }, [open]);

  // Chosen values that no company on this shelf has are listed too, so that they can be cleared.
  const valuesOf = (facet: Facet) => [
    ...atRest[facet],
    ...[...new Set(chosen[facet])]
      .filter((value) => !atRest[facet].some((offered) => offered.value === value))
      .map((value) => ({ value, count: 0 })),
  ];

  return (
    <div ref={menu} className={styles.menu}>
      <Disclosure summary="Place · mode ⌄" open={open} onOpenChange={setOpen}>
        <div ref={area} className={styles.groups}>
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
      </Disclosure>
    </div>
  );
}
