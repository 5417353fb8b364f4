import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useLayoutEffect,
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

const emptyTrail: Trail = [];
// Apart, so that a screen is not drawn a second time for having stated its trail.
const TrailContext = createContext(emptyTrail);
const SetTrailContext = createContext<(trail: Trail) => void>(() => {});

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
  return (
    <SetTrailContext value={setTrail}>
      <TrailContext value={trail}>{children}</TrailContext>
    </SetTrailContext>
  );
}

/** States the screen's trail. */
export function useBreadcrumbs(trail: Trail): void {
  const setTrail = useContext(SetTrailContext);
  const text = JSON.stringify(trail);
  useLayoutEffect(() => {
    setTrail(JSON.parse(text));
  }, [text, setTrail]);
}

/** The trail as the header shows it. */
export const useShownTrail = (): Trail => useContext(TrailContext);
