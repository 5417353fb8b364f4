import { useEffect, useEffectEvent, useRef } from 'react';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import look from '../jobs.module.css';
import { type CompaniesPage, type Facet, keysOf } from '../records.ts';
import styles from './CompanyFacetsMenu.module.css';

interface CompanyFacetsMenuProps {
  facets: CompaniesPage['facets'];
  chosen: Record<Facet, string[]>;
  /** Kept by the page, since the menu unmounts while a filtered list loads. */
  open: boolean;
  onOpenChange: (open: boolean) => void;
  onToggle: (facet: Facet, value: string, on: boolean) => void;
}

const headings = { place: 'Place', work_mode: 'Work mode' };

export function CompanyFacetsMenu({
  facets,
  chosen,
  open,
  onOpenChange,
  onToggle,
}: CompanyFacetsMenuProps) {
  const menu = useRef<HTMLDivElement>(null);
  const close = useEffectEvent(() => onOpenChange(false));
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
    ...facets[facet],
    ...[...new Set(chosen[facet])]
      .filter((value) => !facets[facet].some((offered) => offered.value === value))
      .map((value) => ({ value, count: 0 })),
  ];

  return (
    <div ref={menu} className={styles.menu}>
      <Disclosure summary="Place · mode ⌄" open={open} onOpenChange={onOpenChange}>
        <div className={styles.groups}>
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
