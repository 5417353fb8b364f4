// Runs inline in the start page, before any module: shows the start screen in the right theme and adds
// its delayed texts. A plain script, so nothing here is imported or compiled.
(() => {
  const root = document.documentElement;
  let preference = null;
  try {
    preference = localStorage.getItem('ostrel-ui-theme');
  } catch {
    // Without storage, the system's colour scheme decides.
  }
  const dark =
    preference === 'dark' ||
    (preference !== 'default' && matchMedia('(prefers-color-scheme: dark)').matches);
  root.setAttribute('data-start-theme', dark ? 'dark' : 'default');

  /**
   * Without its script or its style, the page can't start: it is loaded anew once the server answers.
   * @param {string} file @param {number} pause
   */
  const startAgain = async (file, pause) => {
    const answer = await fetch(file, { cache: 'reload' }).catch(() => null);
    if (answer && answer.status < 500) setTimeout(() => location.reload(), pause);
    else setTimeout(startAgain, 2000, file, 0);
  };
  const isReload = performance
    .getEntriesByType('navigation')
    .some((visit) => 'type' in visit && visit.type === 'reload');
  const listener = (/** @type {Event} */ { target }) => {
    const isFile = target instanceof HTMLScriptElement || target instanceof HTMLLinkElement;
    if (!isFile || document.getElementById('root')?.hasChildNodes()) return;
    removeEventListener('error', listener, true);
    // If something else than the line keeps the file away, there must be time to read the advice below.
    startAgain('src' in target ? target.src : target.href, isReload ? 60_000 : 1000);
  };
  addEventListener('error', listener, true);

  setTimeout(() => {
    const host = document.getElementById('ostrel-start-host');
    // In the shells, the page's host is not the server: the start screen names the selected one.
    if (host && !host.textContent && !('ostrelDesktop' in window) && !('Capacitor' in window)) {
      host.textContent = `Waiting for ${location.host}`;
    }
    document.querySelector('#ostrel-starting .ostrel-start-delayed')?.classList.add('show');
  }, 3000);

  setTimeout(() => {
    const help = document.getElementById('ostrel-start-help');
    if (help) help.hidden = false;
  }, 10000);
})();
