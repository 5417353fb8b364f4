import { useCallback, useState, useSyncExternalStore } from 'react';

/** Whether the window is under 768 px: too narrow for two columns. */
export function useNarrowScreen(): boolean {
  return useSyncExternalStore(followResize, () => window.innerWidth < 768);
}

/** Whether the window is 1024 px or wider. */
export function useWideScreen(): boolean {
  return useSyncExternalStore(followResize, () => window.innerWidth >= 1024);
}

function followResize(tell: () => void): () => void {
  window.addEventListener('resize', tell);
  return () => window.removeEventListener('resize', tell);
}

/** A `ref` for an element, and its width: 400 until measured, the last known width while it is hidden. */
export function useElementWidth(): [ref: (element: Element | null) => void, width: number] {
  const [width, setWidth] = useState(400);
  const ref = useCallback((element: Element | null) => {
    if (!element) return;
    const measure = () => {
      // Not the bounding rectangle, which is smaller while a dialog around the element opens.
      if (element.clientWidth > 0) setWidth(element.clientWidth);
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [ref, width];
}
