import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import {
  DashboardSaveQueue,
  dashboardsFreshness,
  dashboardsQueryKey,
} from './dashboardSaveQueue.ts';
import { emptyDashboards } from './dashboards.ts';
import { useWidgetRegistry, type WidgetRegistry } from './widgetRegistry.ts';

/** Home and the user's dashboards: what is stored, and the one way to change it. */
export function useDashboards() {
  const queue = dashboardSaveQueueFor(useQueryClient(), useWidgetRegistry());
  const read = useQuery({
    queryKey: dashboardsQueryKey,
    queryFn: ({ signal }) => queue.read(signal),
    staleTime: dashboardsFreshness,
  });
  return {
    document: read.data ?? emptyDashboards,
    isLoaded: read.data !== undefined,
    isPending: read.isPending,
    isError: read.isError,
    readAgain: read.refetch,
    /** Why the last save failed, until the next one. */
    error: useSyncExternalStore(queue.subscribe, queue.snapshot),
    /** Takes a function from the document to the new one; gives whether the change was stored. */
    save: queue.save,
  };
}

const queues = new WeakMap<QueryClient, DashboardSaveQueue>();

function dashboardSaveQueueFor(client: QueryClient, widgets: WidgetRegistry): DashboardSaveQueue {
  const queue = queues.get(client) ?? new DashboardSaveQueue(client, widgets);
  queues.set(client, queue);
  return queue;
}
