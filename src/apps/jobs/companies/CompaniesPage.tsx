/*
 * Puts the panel of things needing the user, a search box and the company catalogue on one page.
 * The box and the catalogue share no props: the box edits the text kept in the address, and the
 * catalogue takes its own text from the filters hook. That text decides what the catalogue draws,
 * either results for a pasted link or the chosen shelf with its totals, facets and sections.
 */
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
  // Text that parses as an http address is treated as a link: the filtered read gets false as its
  // second argument, and FindResults replaces the shelf view.
  const isLink = httpUrlOrNull(text) !== null;
  const catalogue = useCompanyCatalogue(filters, !isLink);
  const all = useCompanyCatalogue();
  // This return has to stay below the hook calls, since React needs the same hooks in the same
  // order when the text turns into a link.
  if (isLink) return <FindResults text={text} />;

  const { data, isPlaceholderData } = catalogue;
  // Placeholder rows are hidden from the load state, while the totals bar and facets menu still
  // use them and so stay in place during a filter change.
  const read = {
    ...catalogue,
    data: isPlaceholderData ? undefined : data,
    // What needs the user, above, has no "Retry" of its own.
    refetch: () => [catalogue, all].map((one) => one.refetch()),
  };
  return (
    <>
      {data && (
        <div>
          <ShelfTotalsBar totals={data.totals} selected={shelf} select={chooseShelf} />
          <CompanyFacetsMenu facets={data.facets} chosen={filters} onToggle={toggleFacet} />
        </div>
      )}
      {data && shelf === 'watch' && <WeeklyCheckCard />}
      <JobsLoadState read={read}>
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
