import { runningBuild } from '#/shell/updates/manifest.ts';
import { feelingsWidgetButtons } from './feelingsWidget.ts';
import { recorderSituations } from './recorder.ts';

/** A small panel over the page. Its buttons trigger what a real shell does by itself. */
const shell = window.standIn;
if (shell) {
  const panel = document.createElement('details');
  panel.style.cssText =
    'position:fixed;left:0;top:45%;z-index:2000;padding:8px 12px;border-radius:0 8px 8px 0;background:#222;color:#fff;font:13px system-ui';
  panel.innerHTML = '<summary>Shell</summary>';

  const addButton = (label: string, press: () => void) => {
    const button = document.createElement('button');
    button.textContent = label;
    button.style.cssText = 'display:block;margin-top:6px';
    button.onclick = press;
    panel.append(button);
  };

  // The dev server has no builds, so the newer one that the server offers is invented here.
  let offered = { build: runningBuild(), needs: 1 };
  const { fetch } = window;
  window.fetch = async (address, init) => {
    if (!String(address).endsWith('/shell/manifest.json')) return fetch(address, init);
    return Response.json({
      build: offered.build,
      builtAt: new Date().toISOString(),
      requires: { desktop: offered.needs, android: offered.needs },
      bundle: { url: '/newer', sha256: '0'.repeat(64), size: 1 },
    });
  };
  const offer = (needs: number) => {
    offered = { build: '/assets/newer.js', needs };
    // As if the user had come back to the app.
    document.dispatchEvent(new Event('visibilitychange'));
  };

  addButton('Offer a newer interface', () => offer(1));
  addButton('Offer one that needs a newer app', () => offer(shell.state.bridgeVersion + 1));
  addButton('Publish a newer app', () => {
    shell.keep({ release: '1.5.0' });
    window.location.reload();
  });
  addButton('Open a path', () => {
    const path = window.prompt('In-app path', '/');
    if (!path) return;
    shell.tell('open-path', path);
    shell.tell('openPath', { path });
  });
  const change = (state: Parameters<typeof shell.keep>[0]) => {
    shell.keep(state);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  addButton('Refuse notifications', () => change({ notifications: 'denied' }));
  addButton('Allow only sleep of the watch', () =>
    change({ healthKinds: ['sleep'], refusedHealthKinds: ['heartRate', 'steps', 'exercise'] }),
  );
  addButton('Allow nothing of the watch', () =>
    change({ healthKinds: [], refusedHealthKinds: [] }),
  );
  addButton('Let syncs fail, or work again', () =>
    change({ syncError: shell.state.syncError ? null : 'no_connection' }),
  );

  const recorder = document.createElement('select');
  recorder.style.cssText = 'display:block;width:240px;margin-top:6px';
  for (const name of Object.keys(recorderSituations)) {
    recorder.append(new Option(`Recorder, once set up: ${name}`, name));
  }
  recorder.onchange = () => change({ recorderSituation: recorder.value });
  const tray = document.createElement('button');
  tray.style.cssText = 'margin-top:6px';
  tray.onclick = () => shell.tell('tray:stop-timer', shell.state.trayTimer?.entryId);
  panel.append(recorder, tray);
  setInterval(() => {
    const { trayTimer, recorderSituation } = shell.state;
    if (document.activeElement !== recorder) recorder.value = recorderSituation;
    tray.hidden = !trayTimer;
    tray.textContent = `Tray: ${trayTimer?.label} · Stop`;
  }, 500);
  if ('OstrelFeelings.pressStatus' in shell.operations) {
    for (const [label, press] of Object.entries(feelingsWidgetButtons(shell)))
      addButton(label, press);
  }

  const failing = document.createElement('select');
  failing.style.cssText = 'display:block;width:240px;margin-top:6px';
  failing.append(new Option('Everything works', ''));
  for (const operation of Object.keys(shell.operations)) {
    failing.append(new Option(`Let fail: ${operation}`, operation));
  }
  failing.onchange = () => {
    for (const operation of Object.keys(shell.failures)) delete shell.failures[operation];
    if (failing.value) shell.failures[failing.value] = 'The stand-in shell was told to fail.';
  };
  panel.append(failing);
  document.body.append(panel);
}
