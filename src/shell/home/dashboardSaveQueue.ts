import { hashKey, type QueryClient } from '@tanstack/react-query';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { createFailureView } from '#/api/failureView.ts';
import { rememberUser } from '#/api/tokens.ts';
import { deleteDashboards, getDashboards, saveDashboards } from './dashboardRequests.ts';
import { type DashboardsDocument, emptyDashboards, parseDashboards } from './dashboards.ts';
import type { WidgetRegistry } from './widgetRegistry.ts';

/** Applied to the document on screen at once, and to the server's latest version when it is sent. */
export type DashboardsChange = (document: DashboardsDocument) => DashboardsDocument;

export const dashboardsQueryKey = ['account-dashboards'] as const;

/** In ms: how long the document counts as fresh. */
export const dashboardsFreshness = 60_000;

const failureText = 'Could not save dashboards. Try again.';

interface PendingSave {
  change: DashboardsChange;
  fail: () => void;
  settle: (stored: boolean) => void;
}

/**
 * Shows each change of the dashboards at once, and sends the changes one at a time and in order. The
 * server stores a single document, so each save loads it first: another device may have changed it.
 */
export class DashboardSaveQueue {
  private queue: PendingSave[] = [];
  private flushing: Promise<void> | null = null;
  private confirmed: DashboardsDocument = emptyDashboards;
  /** Incremented with every reset: a save still running for one user must not affect the next. */
  private generation = 0;
  private error: string | null = null;
  private readonly failureView = createFailureView(undefined);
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
   * Resolves to true once the change is stored, or to false if it failed or was discarded. `tell` shows a
   * failure; by default, a visible component or the shell does.
   */
  save = (change: DashboardsChange, tell = this.tellFailure): Promise<boolean> => {
    this.announce(null);
    const isSameUser = rememberUser();
    const fail = () => tell(change, isSameUser);
    const stored = new Promise<boolean>((settle) => this.queue.push({ change, fail, settle }));
    // A pending answer would be older than what the user now sees.
    this.client.cancelQueries({ queryKey: dashboardsQueryKey });
    this.show(change(this.client.getQueryData(dashboardsQueryKey) ?? emptyDashboards));
    this.flushing ??= this.flush();
    return stored;
  };

  /** Loads the document, after any pending saves, which the answer might otherwise lack. */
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

  /** The current error text, or null. */
  snapshot = () => this.error;

  /** Registers a visible component that shows the error; returns a function to call when it unmounts. */
  view = () => this.failureView.open(failureText);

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
      // Perhaps only the answer was lost.
      if (hashKey([await this.request()]) !== hashKey([next])) throw failure;
    }
    if (!isOver()) this.confirmed = next;
    return true;
  }

  private tellFailure = (change: DashboardsChange, isSameUser: () => boolean): void => {
    if (this.failureView.isSaid()) {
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

  /** Called when the user signs out, or when the dashboards have not been shown for a long time. */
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
