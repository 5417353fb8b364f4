import { type ReactNode, startTransition, useEffect, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { Router } from 'react-router';
import { createPageHistory, followHistory } from './pageHistory.ts';

/** In ms: a page that takes longer shows at once what there is of it. */
const longest = 100;

const stepOf = ({
  location,
  action,
}: Pick<ReturnType<typeof createPageHistory>, 'location' | 'action'>) => ({ location, action });

/**
 * The router of all pages. React draws a long page in several frames, but not later than before the next key or
 * press: what is typed right after a press belongs to the field that this opens.
 */
export function PageRouter({ children }: { children: ReactNode }) {
  const [history] = useState(createPageHistory);
  const [{ location, action }, setStep] = useState(() => stepOf(history));
  useLayoutEffect(() => {
    let finish: (() => void) | undefined;
    const finishNow = () => finish?.();
    const stop = history.listen((step) => {
      const now = stepOf(step);
      const draw = () => setStep(now);
      const timer = setTimeout(finishNow, longest);
      finish = () => {
        clearTimeout(timer);
        finish = undefined;
        flushSync(draw);
      };
      startTransition(draw);
    });
    for (const event of ['keydown', 'pointerdown']) addEventListener(event, finishNow, true);
    return () => {
      stop();
      for (const event of ['keydown', 'pointerdown']) removeEventListener(event, finishNow, true);
    };
  }, [history]);
  // Registered after the listener above, which must handle each step first.
  useEffect(followHistory, []);
  return (
    <Router location={location} navigationType={action} navigator={history} useTransitions={false}>
      {children}
    </Router>
  );
}
