import { type ReactNode, useEffect, useState } from 'react';
import { unstable_HistoryRouter as HistoryRouter } from 'react-router';
import { createPageHistory, followHistory } from './pageHistory.ts';

/** The router of all pages. */
export function PageRouter({ children }: { children: ReactNode }) {
  const [history] = useState(createPageHistory);
  // Registered after the router's own listener, which must handle each step first.
  useEffect(followHistory, []);
  // A transition would render a pressed page or dialog after the first keys typed into it.
  return (
    <HistoryRouter history={history} useTransitions={false}>
      {children}
    </HistoryRouter>
  );
}
