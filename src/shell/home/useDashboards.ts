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

/** Home and the user's dashboards, and the only function that changes them. */
export function useDashboards() {
  const queue = useDashboardSaveQueue();
  const read = useQuery(dashboardsRead(queue));
  return {
    document: read.data ?? emptyDashboards,
    isLoaded: read.data !== undefined,
    isPending: read.isPending,
    isError: read.isError,
    readAgain: read.refetch,
    /** Takes a function that returns the changed document; resolves to whether the change was stored. */
    save: queue.save,
  };
}

/** For a component that shows why the last save failed. Reset by the next save. */
export function useDashboardsFailure(): string | null {
  const { view, subscribe, snapshot } = useDashboardSaveQueue();
  useEffect(view, [view]);
  return useSyncExternalStore(subscribe, snapshot);
}

/** Starts loading the dashboards before any screen is rendered, so that Home opens with its real widgets. */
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
