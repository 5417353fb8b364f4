import type { RouteObject } from 'react-router';

/**
 * The routes that a path with this first segment could reach. The router compiles and ranks all
 * that it is given at every change of the address, which for all apps takes longer than a frame.
 */
export function routesUnder(segment: string, routes: readonly RouteObject[]): RouteObject[] {
  return routes.flatMap((route): RouteObject[] => {
    if (route.path === undefined && route.children) {
      return [{ ...route, children: routesUnder(segment, route.children) }];
    }
    const own = firstSegment(route.path ?? '');
    return own === segment || !/^[\w-]+$/.test(own) ? [route] : [];
  });
}

export function firstSegment(path: string): string {
  return /[^/]+/.exec(path)?.[0].toLowerCase() ?? '';
}
