import { queryOptions, usePrefetchQuery, useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { recordSender } from '#/api/calls.ts';
import { useChanges } from '#/api/useChanges.ts';
import type { SavedForm } from '#/api/useSave.ts';
import { type DashboardsEdit, withEdit, withFirstHome } from './dashboardChanges.ts';
import { type DashboardsDocument, emptyDashboards, parseDashboards } from './dashboards.ts';
import { useWidgetRegistry, type WidgetRegistry } from './widgetRegistry.ts';

const url = '/api/v1/iam/user/me/dashboards';

const queryKey = ['account-dashboards'];

const dashboardsQuery = ({ find }: WidgetRegistry) =>
  queryOptions({
    queryKey,
    queryFn: async ({ signal }) => parseDashboards(await readStored(signal), find),
    staleTime: 60_000,
  });

async function readStored(signal?: AbortSignal): Promise<unknown> {
  const answer = await apiRequest<{ data?: unknown } | undefined>({ url, method: 'GET', signal });
  return answer?.data;
}

/** Starts loading the dashboards before any screen is rendered, so that Home opens with its real widgets. */
export function useEarlyDashboards(): void {
  usePrefetchQuery(dashboardsQuery(useWidgetRegistry()));
}

/** The server stores a single document: what another device has changed stays in it. */
const changeDashboards = recordSender(
  'home/dashboards',
  (edit: DashboardsEdit & { url: string }) => ({
    read: async () =>
      withFirstHome(
        parseDashboards(await readStored(), () => undefined),
        edit,
      ),
    put: (data) =>
      data.home || data.dashboards.length > 0
        ? { url, method: 'PUT', data }
        : { url, method: 'DELETE' },
  }),
);

export const failedToSave = 'Could not save dashboards. Try again.';

interface Drawn {
  before: DashboardsDocument;
  after: DashboardsDocument;
}
const drawn = new WeakMap<DashboardsEdit, Drawn>();

/** A dozen components show the dashboards, and merging sixty widgets takes milliseconds: that is done once. */
function drawEdit(before: DashboardsDocument, edit: DashboardsEdit): DashboardsDocument {
  const last = drawn.get(edit);
  if (last?.before === before) return last.after;
  const after = withEdit(before, edit);
  drawn.set(edit, { before, after });
  return after;
}

/** Home and the user's dashboards. Each change of `changes` shows at once, also that of a dialog with a `form`. */
export function useDashboards(form?: SavedForm) {
  const read = useQuery(dashboardsQuery(useWidgetRegistry()));
  const changes = useChanges<DashboardsDocument, DashboardsEdit>(
    read.data ?? emptyDashboards,
    (edit) => changeDashboards({ url, ...edit }),
    {
      form,
      of: queryKey,
      changes: queryKey,
      draw: drawEdit,
      ifFailed: 'Could not save your dashboards.',
    },
  );
  return {
    document: changes.shown,
    isLoaded: read.data !== undefined,
    isPending: read.isPending,
    isError: read.isError,
    readAgain: read.refetch,
    changes,
  };
}
