import { hashKey, type QueryClient } from '@tanstack/react-query';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
import { deleteDashboards, getDashboards, saveDashboards } from './dashboardRequests.ts';
import { type DashboardsDocument, emptyDashboards, parseDashboards } from './dashboards.ts';
import type { WidgetRegistry } from './widgetRegistry.ts';

/** Applied to what the screen shows, and again to what the server holds when its turn comes. */
export type DashboardsChange = (document: DashboardsDocument) => DashboardsDocument;

export const dashboardsQueryKey = ['account-dashboards'] as const;

/** How long a document is shown without being read again, in milliseconds. */
export const dashboardsFreshness = 60_000;

const failureText = 'Could not save dashboards. Try again.';

interface PendingSave {
  change: DashboardsChange;
  fail: () => void;
  settle: (stored: boolean) => void;
}

/**
 * Shows each change of the dashboards at once and sends the changes one at a time, in their order.
 * The server keeps one whole document, so each save reads it first: another device may have changed it.
 */
export class DashboardSaveQueue {
  private queue: PendingSave[] = [];
  private flushing: Promise<void> | null = null;
  private confirmed: DashboardsDocument = emptyDashboards;
  /** Moves with every reset: what was under way for the last user must not touch the next one's. */
  private generation = 0;
  private error: string | null = null;
  /** The pieces on view that show it: without one, the shell does. */
  private viewers = 0;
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

  /**
   * Gives true once the change is stored, false when it failed or was discarded. `tell` says a failure;
   * by default the pieces on view do, or the shell.
   */
  save = (change: DashboardsChange, tell = this.tellFailure): Promise<boolean> => {
    this.announce(null);
    const isSameUser = rememberUser();
    const fail = () => tell(change, isSameUser);
    const stored = new Promise<boolean>((settle) => this.queue.push({ change, fail, settle }));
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
    this.confirmed = document;
    return document;
  }

  subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** The failure text on show, or null. */
  snapshot = () => this.error;

  /** Says that a piece which shows the failure has come; gives what to call when it goes. */
  view = () => {
    this.viewers += 1;
    return () => {
      this.viewers -= 1;
    };
  };

  private async flush(): Promise<void> {
    const { generation } = this;
    const isOver = () => generation !== this.generation;
    for (let save = this.queue[0]; save; save = this.queue[0]) {
      const stored = await this.store(save.change, isOver).catch(() => false);
      if (isOver()) return;
      if (!stored) save.fail();
      this.queue.shift();
      this.show(this.queue.reduce((document, { change }) => change(document), this.confirmed));
      save.settle(stored);
    }
    this.flushing = null;
  }

  private async store(change: DashboardsChange, isOver: () => boolean): Promise<boolean> {
    const base = await this.request();
    if (isOver()) return false;
    this.confirmed = base;

    const next = change(base);
    const isDefault = !next.home && next.dashboards.length === 0;
    try {
      await (isDefault ? deleteDashboards() : saveDashboards(next));
    } catch (failure) {
      // Only the answer may have been lost.
      if (hashKey([await this.request()]) !== hashKey([next])) throw failure;
    }
    if (!isOver()) this.confirmed = next;
    return true;
  }

  private tellFailure = (change: DashboardsChange, isSameUser: () => boolean): void => {
    if (this.viewers > 0) {
      this.announce(failureText);
      return;
    }
    const retry = async () => {
      if (!(await this.save(change, () => {}))) throw new Error(failureText);
    };
    reportFailedSave({ message: 'Could not save your dashboards.', retry, isSameUser });
  };

  private async request(signal?: AbortSignal): Promise<DashboardsDocument> {
    const answer = await getDashboards(signal);
    return parseDashboards(answer?.data, this.widgets.find);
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
    this.confirmed = emptyDashboards;
    this.announce(null);
    for (const { settle } of discarded) settle(false);
  }
}
