import { type ReactNode, useEffect, useState } from 'react';
import { unstable_HistoryRouter as HistoryRouter } from 'react-router';
import { createPageHistory, followHistory } from './pageHistory.ts';

/** The router of all pages. */
export function PageRouter({ children }: { children: ReactNode }) {
  const [history] = useState(createPageHistory);
  // Registered after the router's own listener, which must handle each step first.
  useEffect(followHistory, []);
  return <HistoryRouter history={history}>{children}</HistoryRouter>;
}
