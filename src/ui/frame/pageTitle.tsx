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

// Apart, so that a screen is not drawn a second time for having stated its title.
const TitleContext = createContext('');
const SetTitleContext = createContext<(title: string) => void>(() => {});

/** Holds the title that the screen on view has stated; it counts only on the path it was stated for. */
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

/** Names the window after what is on view. A page in the shell states its title by `usePageTitle`. */
export function useWindowTitle(title: string): void {
  useEffect(() => {
    document.title = title ? `${title} — Ostrel` : 'Ostrel';
  }, [title]);
  // After a sign-out the window must not go on naming what was on view.
  useEffect(
    () => () => {
      document.title = 'Ostrel';
    },
    [],
  );
}

/** States the screen's title, when one is given. */
export function usePageTitle(title: string | undefined): void {
  const setTitle = useContext(SetTitleContext);
  useLayoutEffect(() => {
    if (title !== undefined) setTitle(title);
  }, [title, setTitle]);
}

/** The title as the header shows it. */
export const useShownTitle = (): string => useContext(TitleContext);

/** What the screen states; else the title of this path, or of the longest path above it. */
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
