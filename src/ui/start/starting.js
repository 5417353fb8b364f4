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
