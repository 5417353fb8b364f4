import {
  type QueryClient,
  queryOptions,
  usePrefetchQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useEffect, useSyncExternalStore } from 'react';
import {
  DashboardSaveQueue,
  dashboardsFreshness,
  dashboardsQueryKey,
} from './dashboardSaveQueue.ts';
import { emptyDashboards } from './dashboards.ts';
import { useWidgetRegistry, type WidgetRegistry } from './widgetRegistry.ts';

/** Home and the user's dashboards: what is stored, and the one way to change it. */
export function useDashboards() {
  const queue = useDashboardSaveQueue();
  const read = useQuery(dashboardsRead(queue));
  return {
    document: read.data ?? emptyDashboards,
    isLoaded: read.data !== undefined,
    isPending: read.isPending,
    isError: read.isError,
    readAgain: read.refetch,
    /** Takes a function from the document to the new one; gives whether the change was stored. */
    save: queue.save,
  };
}

/** Why the last save failed, until the next one, for a piece that shows it. */
export function useDashboardsFailure(): string | null {
  const { view, subscribe, snapshot } = useDashboardSaveQueue();
  useEffect(view, [view]);
  return useSyncExternalStore(subscribe, snapshot);
}

/** Begins to read them before there is a screen, which then opens as the user has arranged it. */
export function useEarlyDashboards(): void {
  usePrefetchQuery(dashboardsRead(useDashboardSaveQueue()));
}

const dashboardsRead = (queue: DashboardSaveQueue) =>
  queryOptions({
    queryKey: dashboardsQueryKey,
    queryFn: ({ signal }) => queue.read(signal),
    staleTime: dashboardsFreshness,
  });

const useDashboardSaveQueue = () => dashboardSaveQueueFor(useQueryClient(), useWidgetRegistry());

const queues = new WeakMap<QueryClient, DashboardSaveQueue>();

function dashboardSaveQueueFor(client: QueryClient, widgets: WidgetRegistry): DashboardSaveQueue {
  const queue = queues.get(client) ?? new DashboardSaveQueue(client, widgets);
  queues.set(client, queue);
  return queue;
}
