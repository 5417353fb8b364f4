import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useState,
} from 'react';
import { useLocation } from 'react-router';

/** One breadcrumb, from the top level to the current page. Plain data: it is compared as JSON. */
export interface Breadcrumb {
  label: string;
  path?: string;
  /** Navigation state passed with the link. */
  state?: unknown;
  /** An icon reference, or "health:<kind>" for a health tracker's icon. */
  icon?: string;
  /** An index into the category colours, shown as a dot in place of an icon. */
  categoryColor?: number;
  /** A phone's header shows this instead when the breadcrumbs are its title. */
  phoneLabel?: string;
}

type Trail = readonly Breadcrumb[];

const emptyTrail: Trail = [];
// Separate contexts, so that setting the breadcrumbs doesn't re-render the screen that sets them.
const TrailContext = createContext(emptyTrail);
const SetTrailContext = createContext<(trail: Trail) => void>(() => {});

/** Holds the breadcrumbs set by the visible screen; they only apply to the path they were set on. */
export function BreadcrumbsProvider({ children }: { children: ReactNode }) {
  const { pathname } = useLocation();
  const [stated, setStated] = useState({ path: '', trail: emptyTrail });
  const trail = stated.path === pathname ? stated.trail : emptyTrail;
  const setTrail = useCallback(
    (next: Trail) =>
      setStated((last) =>
        last.path === pathname && JSON.stringify(last.trail) === JSON.stringify(next)
          ? last
          : { path: pathname, trail: next },
      ),
    [pathname],
  );
  return (
    <SetTrailContext value={setTrail}>
      <TrailContext value={trail}>{children}</TrailContext>
    </SetTrailContext>
  );
}

/** Sets the screen's breadcrumbs. */
export function useBreadcrumbs(trail: Trail): void {
  const setTrail = useContext(SetTrailContext);
  const text = JSON.stringify(trail);
  useLayoutEffect(() => {
    setTrail(JSON.parse(text));
  }, [text, setTrail]);
}

/** The breadcrumbs to show in the header. */
export const useShownTrail = (): Trail => useContext(TrailContext);
