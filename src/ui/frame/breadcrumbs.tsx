import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react';
import { useLocation } from 'react-router';

/** One step of the trail from the widest place to the current one. Plain data: it is compared as JSON. */
export interface Breadcrumb {
  label: string;
  path?: string;
  /** Navigation state handed over with the link. */
  state?: unknown;
  /** An icon reference, or "health:<kind>" for a health tracker's icon. */
  icon?: string;
  /** An index into the category colours, drawn as a dot in place of an icon. */
  categoryColor?: number;
  /** What a phone's header says instead, when the trail is its title. */
  phoneLabel?: string;
}

type Trail = readonly Breadcrumb[];
type SetTrail = (trail: Trail) => void;

const emptyTrail: Trail = [];
const BreadcrumbsContext = createContext<readonly [Trail, SetTrail]>([emptyTrail, () => {}]);

/** Holds the trail that the screen on view has stated; it counts only on the path it was stated for. */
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
  const value = useMemo(() => [trail, setTrail] as const, [trail, setTrail]);
  return <BreadcrumbsContext value={value}>{children}</BreadcrumbsContext>;
}

/** States the screen's trail, when one is given. Gives the current trail and its setter. */
export function useBreadcrumbs(trail?: Trail): readonly [Trail, SetTrail] {
  const current = useContext(BreadcrumbsContext);
  const setTrail = current[1];
  const text = trail && JSON.stringify(trail);
  useLayoutEffect(() => {
    if (text) setTrail(JSON.parse(text));
  }, [text, setTrail]);
  return current;
}
