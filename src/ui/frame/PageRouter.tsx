import { type ReactNode, startTransition, useEffect, useLayoutEffect, useState } from 'react';
import { flushSync } from 'react-dom';
import { Router } from 'react-router';
import { createPageHistory, followHistory } from './pageHistory.ts';

/** In ms: a page that takes longer shows at once what there is of it. */
const longest = 100;

/**
 * The router of all pages. React may draw a long page over several frames, but it is there before the next key or
 * press: what is typed right after a press belongs to the field that this opens.
 */
export function PageRouter({ children }: { children: ReactNode }) {
  const [history] = useState(createPageHistory);
  const [{ location, action }, setStep] = useState(() => {
    const { location, action } = history;
    return { location, action };
  });
  useLayoutEffect(() => {
    let draw: (() => void) | undefined;
    const drawNow = () => {
      if (draw) flushSync(draw);
      draw = undefined;
    };
    const stop = history.listen((step) => {
      draw = () => setStep(step);
      startTransition(draw);
      setTimeout(drawNow, longest);
    });
    for (const event of ['keydown', 'pointerdown']) addEventListener(event, drawNow, true);
    return () => {
      stop();
      for (const event of ['keydown', 'pointerdown']) removeEventListener(event, drawNow, true);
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
