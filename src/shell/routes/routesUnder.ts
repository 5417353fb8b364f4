import type { RouteObject } from 'react-router';

/**
 * The routes that can match a path with this first segment. The router compiles and ranks all of its
 * routes at every navigation, which takes longer than a frame for the routes of all apps.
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
