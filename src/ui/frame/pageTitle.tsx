import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
} from 'react';
import { useLocation } from 'react-router';

// Separate contexts, so that setting the title doesn't re-render the screen that sets it.
const TitleContext = createContext('');
const SetTitleContext = createContext<(title: string) => void>(() => {});

/** Holds the title set by the visible screen; it only applies to the path it was set on. */
export function PageTitleProvider({
  titles,
  children,
}: {
  titles: Readonly<Record<string, string>>;
  children: ReactNode;
}) {
  const { pathname } = useLocation();
  const [stated, setStated] = useState({ path: '', title: '' });
  const title = pageTitleFor(pathname, stated.path === pathname ? stated.title : '', titles);
  const setTitle = useCallback(
    (next: string) => setStated({ path: pathname, title: next }),
    [pathname],
  );

  useWindowTitle(title);
  return (
    <SetTitleContext value={setTitle}>
      <TitleContext value={title}>{children}</TitleContext>
    </SetTitleContext>
  );
}

/** Sets the window's title. Pages inside the shell use `usePageTitle` instead. */
export function useWindowTitle(title: string): void {
  useEffect(() => {
    document.title = title ? `${title} — Ostrel` : 'Ostrel';
  }, [title]);
  // After signing out, the window must not keep the title of the last page.
  useEffect(
    () => () => {
      document.title = 'Ostrel';
    },
    [],
  );
}

/** Sets the screen's title, if one is given. */
export function usePageTitle(title: string | undefined): void {
  const setTitle = useContext(SetTitleContext);
  useLayoutEffect(() => {
    if (title !== undefined) setTitle(title);
  }, [title, setTitle]);
}

/** The title to show in the header. */
export const useShownTitle = (): string => useContext(TitleContext);

/** The title set by the screen, otherwise that of this path or of its longest known prefix. */
export function pageTitleFor(
  path: string,
  stated: string,
  titles: Readonly<Record<string, string>>,
): string {
  if (stated) return stated;
  const above = Object.keys(titles)
    .filter((prefix) => prefix === path || (prefix !== '/' && path.startsWith(prefix)))
    .sort((one, other) => other.length - one.length);
  return (above[0] && titles[above[0]]) || '';
}
