import { inZone, sendHealth } from '#/apps/health/client.ts';
import { getFeelingsSetup } from '#/apps/health/feelings/client.ts';
import { offered } from '#/apps/health/feelings/records.ts';
import type { PressStatus } from '#/platform/phoneServices.ts';
import type { StandIn } from './standIn.ts';

/** Buttons that press the first feeling on the home screen, and decide what becomes of the press. */
export function feelingsWidgetButtons(shell: StandIn): Record<string, () => unknown> {
  let last: { requestId: string; feeling_uuid: string; status: PressStatus } | undefined;

  // Merges the change into a new status and stores it under the request's id. Before the first
  // press it does nothing.
  function keep(change: Partial<PressStatus>) {
    if (!last) return;
    last.status = { ...last.status, ...change };
    shell.keep({ presses: { [last.requestId]: last.status } });
  }

  async function press(offline: boolean) {
    const [feeling] = offered((await getFeelingsSetup()).feelings);
    if (!feeling) return;
    const requestId = String(Date.now());
    const at = new Date().toISOString();
    const status = { waiting: true, momentUuid: null, name: feeling.name, at, offline };
    last = { requestId, feeling_uuid: feeling.uuid, status };
    // Stores the unchanged status before the path is opened, so the press is already kept when the
    // check-in asks for it.
    keep({});
    shell.tell('openPath', { path: `/health/feelings/check-in?request=${requestId}&from=widget` });
  }

  async function upload() {
    // A press that was uploaded or ended is no longer waiting, so a second click sends nothing.
    if (!last?.status.waiting) return;
    const { feeling_uuid, status } = last;
    const nothingMore = { tag_uuids: [], note: null, level_values: [] };
    const body = { ...nothingMore, feeling_uuid, at: status.at ?? undefined };
    const path = '/feelings/moments';
    const moment = await sendHealth<{ uuid: string }>('POST', path, body, inZone());
    keep({ waiting: false, offline: false, momentUuid: moment.uuid });
  }

  return {
    'Press a feeling on the widget': () => press(false),
    'Press one while offline': () => press(true),
    'Upload the press': upload,
    'End the press without a moment': () => keep({ waiting: false }),
  };
}
