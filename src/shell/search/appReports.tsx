import { memo, type ReactNode, Suspense, useCallback, useLayoutEffect, useState } from 'react';
import type { AppSearch } from '#/ui/app/search.ts';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { useAppSearches } from './appSearches.ts';
import type { AppReport } from './paletteResults.ts';

type Report = (index: number, report: AppReport) => void;

/**
 * Searches every app independently, so that a slow or failing one does not delay the others.
 * `reporters` shows nothing, but must be rendered for the search to run.
 */
export function useAppReports(query: string): {
  reports: readonly AppReport[];
  reporters: ReactNode;
} {
  const searches = useAppSearches();
  const [reports, setReports] = useState<readonly AppReport[]>(() => searches.map(() => undefined));
  const report = useCallback<Report>(
    (index, latest) => setReports((known) => known.with(index, latest)),
    [],
  );

  const reporters = searches.map((search, index) => (
    <ErrorBoundary
      // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes.
      key={index}
      resetKey={query}
      fallback={<FailedReporter index={index} report={report} />}
    >
      {search ? (
        <Suspense>
          <AppReporter index={index} search={search} query={query} report={report} />
        </Suspense>
      ) : (
        <FailedReporter index={index} report={report} />
      )}
    </ErrorBoundary>
  ));
  return { reports, reporters };
}

interface AppReporterProps {
  index: number;
  search: AppSearch;
  query: string;
  report: Report;
}

/** Memoised, so that its own report does not make it report again. */
const AppReporter = memo(({ index, search, query, report }: AppReporterProps) => {
  const { useResults = useNoResults, useActions = useNoActions } = search;
  const source = useResults(query);
  const actions = useActions();
  useLayoutEffect(
    () => report(index, { search, actions, source, query }),
    [index, search, actions, source, query, report],
  );
  return null;
});

function FailedReporter({ index, report }: Pick<AppReporterProps, 'index' | 'report'>) {
  useLayoutEffect(() => report(index, 'failed'), [index, report]);
  return null;
}

const useNoResults = () => null;
const noActions: never[] = [];
const useNoActions = () => noActions;
