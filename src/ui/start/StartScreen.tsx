import { type ReactNode, useLayoutEffect, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LogoMark } from '#/ui/kit/LogoMark.tsx';

export interface StartScreenProps {
  title?: string;
  detail?: string;
  offline?: boolean;
  actions?: ReactNode;
}

const staticScreen = () => document.getElementById('ostrel-starting');

/** The start, waiting and offline screen inside the app; looks exactly like the start page's own. */
export function StartScreen({ title, detail, offline = false, actions }: StartScreenProps) {
  const waitingFor = `Waiting for ${useServerHost()}`;
  const [slow, setSlow] = useState(false);
  const replacesStatic = Boolean(title) || offline;

  useLayoutEffect(() => {
    const host = document.getElementById('ostrel-start-host');
    if (host) host.textContent = waitingFor;
    const timer = setTimeout(() => setSlow(true), 3000);
    return () => clearTimeout(timer);
  }, [waitingFor]);

  useLayoutEffect(() => {
    if (replacesStatic) staticScreen()?.remove();
  }, [replacesStatic]);

  if (!replacesStatic && staticScreen()) return null;
  return (
    <main>
      <section
        className="ostrel-start"
        role={offline ? 'alert' : 'status'}
        // The button announces a retry; the whole text need not be read out again.
        aria-atomic={false}
        aria-label={title ?? 'Starting Ostrel'}
      >
        <div className={classes('ostrel-start-mark', offline && 'ostrel-start-off')}>
          <LogoMark size={96} />
          {!offline && (
            <svg className="ostrel-start-arc" viewBox="0 0 112 112" aria-hidden="true">
              <circle cx="56" cy="56" r="54" />
            </svg>
          )}
        </div>
        <div
          className={classes(
            'ostrel-start-text',
            'ostrel-start-delayed',
            (Boolean(title) || slow) && 'show',
          )}
        >
          <strong>{title ?? 'Starting'}</strong>
          <span>{detail ?? waitingFor}</span>
        </div>
        {actions && <div className="ostrel-start-actions">{actions}</div>}
      </section>
    </main>
  );
}

/** Removes the start page's screen once the first real screen renders. */
export function HideStartScreen({ children }: { children: ReactNode }) {
  useLayoutEffect(() => staticScreen()?.remove(), []);
  return children;
}

/** Host and port of the selected server, or of the page if none is selected. */
export function useServerHost(): string {
  const { server } = usePlatform();
  return new URL(server.current() || window.location.origin).host;
}
