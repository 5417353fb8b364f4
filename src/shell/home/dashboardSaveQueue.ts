import type { QueryClient } from '@tanstack/react-query';
import { deleteDashboards, getDashboards, saveDashboards } from './dashboardRequests.ts';
import { type DashboardsDocument, emptyDashboards, parseDashboards } from './dashboards.ts';
import type { WidgetRegistry } from './widgetRegistry.ts';

/** Applied to what the screen shows, and again to what the server holds when its turn comes. */
export type DashboardsChange = (document: DashboardsDocument) => DashboardsDocument;

export const dashboardsQueryKey = ['account-dashboards'] as const;

/** How long a document is shown without being read again, in milliseconds. */
export const dashboardsFreshness = 60_000;

/**
 * How long a save may build on it, which replaces the whole document: no longer than it takes to
 * change to another window or device and make a dashboard there.
 */
const reliableFor = 5000;

interface PendingSave {
  change: DashboardsChange;
  settle: (stored: boolean) => void;
}

/**
 * Shows each change of the dashboards at once and sends the changes one at a time, in their order.
 * The server keeps one whole document, so each save builds on the last one it confirmed.
 */
export class DashboardSaveQueue {
  private queue: PendingSave[] = [];
  private flushing: Promise<void> | null = null;
  private confirmed: { document: DashboardsDocument; at: number } | null = null;
  /** Moves with every reset: what was under way for the last user must not touch the next one's. */
  private generation = 0;
  private error: string | null = null;
  private readonly listeners = new Set<() => void>();
  private readonly client: QueryClient;
  private readonly widgets: WidgetRegistry;

  constructor(client: QueryClient, widgets: WidgetRegistry) {
    this.client = client;
    this.widgets = widgets;
    client.getQueryCache().subscribe((event) => {
      if (event.type === 'removed' && event.query.queryKey[0] === dashboardsQueryKey[0]) {
        this.reset();
      }
    });
  }

  /** Gives true once the change is stored, false when it failed or was discarded. */
  save = (change: DashboardsChange): Promise<boolean> => {
    this.announce(null);
    const stored = new Promise<boolean>((settle) => this.queue.push({ change, settle }));
    // An answer on its way is older than what the user now sees.
    this.client.cancelQueries({ queryKey: dashboardsQueryKey });
    this.show(change(this.client.getQueryData(dashboardsQueryKey) ?? emptyDashboards));
    this.flushing ??= this.flush();
    return stored;
  };

  /** Reads the document. It waits for the saves under way, whose outcome the answer could miss. */
  async read(signal: AbortSignal): Promise<DashboardsDocument> {
    while (this.flushing) await this.flushing;
    const document = await this.request(signal);
    signal.throwIfAborted();
    return this.confirm(document);
  }

  subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** The failure text on show, or null. */
  snapshot = () => this.error;

  private async flush(): Promise<void> {
    const { generation } = this;
    const isOver = () => generation !== this.generation;
    for (let save = this.queue[0]; save; save = this.queue[0]) {
      const stored = await this.store(save.change, isOver).catch(() => false);
      if (isOver()) return;
      if (!stored) this.announce('Could not save dashboards. Try again.');
      this.queue.shift();
      const base = this.confirmed?.document ?? emptyDashboards;
      this.show(this.queue.reduce((document, { change }) => change(document), base));
      save.settle(stored);
    }
    this.flushing = null;
  }

  private async store(change: DashboardsChange, isOver: () => boolean): Promise<boolean> {
    const known = this.confirmed;
    const isOld = !known || Date.now() - known.at >= reliableFor;
    // Another window may have changed what this one read.
    const base = isOld ? await this.request() : known.document;
    if (isOver()) return false;
    if (isOld) this.confirm(base);

    const next = change(base);
    const isDefault = !next.home && next.dashboards.length === 0;
    await (isDefault ? deleteDashboards() : saveDashboards(next));
    if (!isOver()) this.confirm(next);
    return true;
  }

  private async request(signal?: AbortSignal): Promise<DashboardsDocument> {
    const answer = await getDashboards(signal);
    return parseDashboards(answer?.data, this.widgets.find);
  }

  private confirm(document: DashboardsDocument): DashboardsDocument {
    this.confirmed = { document, at: Date.now() };
    return document;
  }

  private show(document: DashboardsDocument): void {
    this.client.setQueryData(dashboardsQueryKey, document);
  }

  private announce(error: string | null): void {
    this.error = error;
    for (const tell of this.listeners) tell();
  }

  /** The user has signed out, or nothing has shown the dashboards for long. */
  private reset(): void {
    const discarded = this.queue;
    this.generation += 1;
    this.queue = [];
    this.flushing = null;
    this.confirmed = null;
    this.announce(null);
    for (const { settle } of discarded) settle(false);
  }
}
