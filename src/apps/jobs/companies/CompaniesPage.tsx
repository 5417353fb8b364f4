import { useLayoutEffect, useRef, useState } from 'react';
import { useAddressText } from '#/ui/frame/useAddressText.ts';
import { useCompanyCatalogue } from '../client.ts';
import { AddCompanyLink, CompanySearchBox, FindResults } from '../FindResults.tsx';
import { JobsLoadState } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { httpUrlOrNull } from '../records.ts';
import { ShelfTotalsBar } from '../Totals.tsx';
import { CompanyFacetsMenu } from './CompanyFacetsMenu.tsx';
import { CompanySections } from './CompanySections.tsx';
import { NeedsYouPanel } from './NeedsYouPanel.tsx';
import { useCompanyFilters } from './useCompanyFilters.ts';
import { WeeklyCheckCard } from './WeeklyCheckCard.tsx';

/** All saved companies, one shelf at a time. */
export function CompaniesPage() {
  return (
    <JobsPageFrame title="Companies" wide>
      <NeedsYouPanel />
      <SearchInAddress />
      <Catalogue />
    </JobsPageFrame>
  );
}

function SearchInAddress() {
  const [text, setText] = useAddressText('q');
  return <CompanySearchBox value={text} onChange={setText} />;
}

function Catalogue() {
  const { shelf, filters, chooseShelf, toggleFacet } = useCompanyFilters();
  const text = filters.q.trim();
  const isLink = httpUrlOrNull(text) !== null;
  const catalogue = useCompanyCatalogue(filters, !isLink);
  const [facetsOpen, setFacetsOpen] = useState(false);
  const { controls, keepFocus } = useFocusAcrossReads(catalogue.data, filters.q);
  if (isLink) return <FindResults text={text} />;

  const { data } = catalogue;
  return (
    <>
      {data && (
        <div ref={controls}>
          <ShelfTotalsBar
            totals={data.totals}
            selected={shelf}
            select={(chosen) => {
              keepFocus('[aria-pressed=true]');
              chooseShelf(chosen);
            }}
          />
          <CompanyFacetsMenu
            facets={data.facets}
            chosen={filters}
            open={facetsOpen}
            onOpenChange={setFacetsOpen}
            onToggle={(facet, value, on) => {
              keepFocus(`[name=${facet}][value="${CSS.escape(value)}"]`);
              toggleFacet(facet, value, on);
            }}
          />
        </div>
      )}
      {shelf === 'watch' && (
        // Hidden, not unmounted: otherwise each letter of a search would refetch the follow-up and its runs.
        <div hidden={!data}>
          <WeeklyCheckCard />
        </div>
      )}
      <JobsLoadState read={catalogue}>
        {({ companies }) =>
          companies.length > 0 ? (
            <CompanySections key={shelf} shelf={shelf} companies={companies} />
          ) : (
            <p className={look.subtle}>
              No companies match.{' '}
              {text ? <AddCompanyLink name={text} /> : 'Name a company above to add it.'}
            </p>
          )
        }
      </JobsLoadState>
    </>
  );
}

/** The controls unmount while a new list loads. Afterwards, the one that was used gets the focus back. */
function useFocusAcrossReads(answer: object | undefined, search: string) {
  const controls = useRef<HTMLDivElement>(null);
  const wanted = useRef<{ selector: string; search: string }>(undefined);
  useLayoutEffect(() => {
    if (!answer || !wanted.current) return;
    const control = controls.current?.querySelector<HTMLElement>(wanted.current.selector);
    // Unless the user has started typing in the meantime.
    if (wanted.current.search === search) control?.focus({ preventScroll: true });
    wanted.current = undefined;
  }, [answer, search]);
  const keepFocus = (selector: string) => {
    wanted.current = { selector, search };
  };
  return { controls, keepFocus };
}
