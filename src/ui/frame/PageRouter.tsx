import { type ReactNode, useEffect, useState } from 'react';
import { unstable_HistoryRouter as HistoryRouter } from 'react-router';
import { createPageHistory, followHistory } from './pageHistory.ts';

/** The router of all pages. */
export function PageRouter({ children }: { children: ReactNode }) {
  const [history] = useState(createPageHistory);
  // The router itself hears of each step first.
  useEffect(followHistory, []);
  return <HistoryRouter history={history}>{children}</HistoryRouter>;
}
