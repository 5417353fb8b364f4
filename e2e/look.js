/*
 * Photographs screens of the app in Chromium and lays the pictures of a screen on one sheet. The
 * arguments are checked first, then a server is started or reused, and the screens are taken in
 * turn, a state at a time with its widths in parallel. `look` drives one page: `openPage` signs
 * in, `watchReads` waits for quiet, `press` clicks what the argument names, and the window grows
 * by `hiddenHeight` before the pictures are taken. These functions read `server`, `newcomer` and
 * `browser` from the module, so those must be set before the loop starts.
 */
import { spawnSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { parseArgs } from 'node:util';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.js';
import { addNewcomer } from './newcomer.js';

/** @typedef {import('@playwright/test').Page} Page */

const usage = `Takes pictures of screens in their full height, and puts each screen's on one sheet.

  npm run look -- /wallet '/wallet >> New account'    after >> stands the name of what to press

  --states sample,empty,failing   the sample user; one without records; every read of an app fails
  --widths 390,1280
  --themes light,dark
  --out pictures                  the folder
  --server http://127.0.0.1:4600  one that runs already, in place of the build with a new sample`;

const { values: chosen, positionals: screens } = parseArgs({
  allowPositionals: true,
  options: {
    states: { type: 'string', default: 'sample,empty,failing' },
    widths: { type: 'string', default: '390,1280' },
    themes: { type: 'string', default: 'light,dark' },
    out: { type: 'string', default: 'pictures' },
    server: { type: 'string' },
  },
});
const states = chosen.states.split(',');
const widths = chosen.widths.split(',').map(Number);
const themes = /** @type {('light' | 'dark')[]} */ (chosen.themes.split(','));
/**
 * The password goes to the started server as well as to `addNewcomer`, which signs in as this user
 * to approve the new one. With `--server`, it must be the one that server knows.
 */
const demo = { login: 'demo', password: process.env.DEMO_PASSWORD ?? 'demo' };
if (screens.length === 0 || screens.some((screen) => !screen.startsWith('/'))) {
  console.error(usage);
  process.exit(1);
}

mkdirSync(chosen.out, { recursive: true });
const server = chosen.server ?? (await serveBuild());
const newcomer = states.includes('empty') && (await addNewcomer(server, demo.password));
const browser = await chromium.launch({ executablePath: findChromium() });
for (const screen of screens) {
  // `/wallet >> New account` becomes `wallet-New-account`; a bare `/` leaves nothing and is called
  // `home`.
  const name = screen.replaceAll(/\W+/g, '-').replaceAll(/^-|-$/g, '') || 'home';
  const start = resolve(join(chosen.out, name));
  const pictures = [];
  for (const state of states) {
    // `Promise.all` keeps the order of the widths, so the pictures are sorted by state, width and
    // theme, as the rows of the sheet need.
    const taken = widths.map((width) => look(screen, state, width, `${start}-${state}-${width}`));
    pictures.push(...(await Promise.all(taken)).flat());
  }
  console.log(`${start}-{${states}}-{${widths}}-{${themes}}.png`);
  if (makeSheet(pictures, `${start}.png`)) console.log(`${start}.png shows them all`);
}
await browser.close();
// A server from `serveBuild` runs in this very process and would keep it alive.
process.exit();

async function serveBuild() {
  const built = pathToFileURL(resolve(process.env.DIST ?? 'dist', 'server/serve.mjs')).href;
  /** @type {typeof import('#server/serve.ts')} */
  const { startServer } = await import(built);
  const settings = { file: ':memory:', demoPassword: demo.password, say: () => {} };
  // Port 0 lets the system choose a free port, which the answer then names.
  const { port } = await startServer({ ...settings, host: '127.0.0.1', port: 0 });
  return `http://127.0.0.1:${port}`;
}

/**
 * Takes one picture per theme, and reports errors on the way.
 * @param {string} screen @param {string} state @param {number} width @param {string} fileStart
 */
async function look(screen, state, width, fileStart) {
  const warn = (/** @type {unknown} */ what) =>
    console.warn(`! ${screen}, ${state}, ${width} px: ${what}`);
  const page = await openPage(state, width);
  page.on('pageerror', warn);
  // This has to listen before `goto`, or the first requests would go uncounted. With failing reads
  // the quiet is longer, so that a page which asks again within 1.5 seconds is not taken to be at
  // rest.
  const rest = watchReads(page, state === 'failing' ? 1500 : 400);
  const [path = '', ...presses] = screen.split('>>').map((part) => part.trim());
  await page.goto(server + path);
  if (!(await rest())) warn('it never came to rest');
  for (const name of presses) {
    // The second handler catches a failed press only; the pictures are then taken of whatever is
    // on view.
    await press(page, name).then(rest, () => warn(`"${name}" could not be pressed`));
  }

  const hidden = await page.evaluate(hiddenHeight);
  if (hidden > 0) {
    // With 1000 hidden pixels at a width of 390, the window becomes 844 + 1000 = 1844 high. Beyond
    // 4000 the rest stays cut off.
    await page.setViewportSize({ width, height: Math.min(heightFor(width) + hidden, 4000) });
    await rest();
  }
  if ((await page.evaluate(() => document.documentElement.scrollWidth)) > width) {
    warn('the page is wider than the window');
  }
  const files = [];
  for (const theme of themes) {
    await page.emulateMedia({ colorScheme: theme });
    // Gives the page a frame to take on the new colour scheme.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    const file = `${fileStart}-${theme}.png`;
    await page.screenshot({ path: file, animations: 'disabled' });
    files.push(file);
  }
  await page.context().close();
  return files;
}

/** @param {number} width */
function heightFor(width) {
  return width < 640 ? 844 : 800;
}

/** @param {string} state @param {number} width */
async function openPage(state, width) {
  // `browser.newPage` makes a context of its own, so looks that run in parallel don't share their
  // storage or login.
  const page = await browser.newPage({
    viewport: { width, height: heightFor(width) },
    hasTouch: width < 640,
    isMobile: width < 640,
    locale: 'en-GB',
    colorScheme: themes[0] ?? null,
  });
  const data = state === 'empty' ? newcomer : demo;
  const answer = await page.request.post(`${server}/api/v1/iam/auth/password/sign-in`, { data });
  await page.addInitScript(
    (pair) => {
      // The callbacks are never run, so work left for idle time sends no requests and can't put
      // off the quiet.
      window.requestIdleCallback = () => 0;
      // The script runs again at every load; tokens that are there already must not be replaced by
      // the first pair.
      if (localStorage.getItem('ostrel-auth-token')) return;
      localStorage.setItem('ostrel-auth-token', pair.access_token);
      localStorage.setItem('ostrel-refresh-token', pair.refresh_token);
    },
    (await answer.json()).data,
  );
  if (state === 'failing') {
    // Without these there would be no shell, and no widgets on Home.
    const spared = /\/iam\/(health|auth\/.*|user\/me|user\/me\/dashboards)$/;
    await page.route(`${server}/api/**`, (route, request) =>
      spared.test(request.url()) ? route.continue() : route.abort(),
    );
  }
  return page;
}

/**
 * Returns a function that waits until the page is rendered and has sent no request for a while.
 * @param {Page} page @param {number} quiet In milliseconds.
 */
function watchReads(page, quiet) {
  const unanswered = new Set();
  // A request alone doesn't move this time: while it is unanswered, the set isn't empty, and its
  // answer starts the quiet anew.
  let lastChange = 0;
  const answered = (/** @type {unknown} */ request) => {
    unanswered.delete(request);
    lastChange = Date.now();
  };
  page.on('request', (request) => unanswered.add(request));
  // The headers are enough: an event stream never ends.
  page.on('response', (response) => answered(response.request()));
  page.on('requestfailed', answered);
  // `Loading notes…` counts as not drawn, but `Loading is done. More…` doesn't, as the pattern
  // stops at a full stop.
  const isDrawn = () =>
    !document.getElementById('ostrel-starting') &&
    !/Loading[^.\n]*(…|\.\.\.)/.test(document.querySelector('main')?.textContent ?? '');

  return async () => {
    lastChange = Date.now();
    for (const end = Date.now() + 20_000; Date.now() < end; await page.waitForTimeout(100)) {
      // Time before the page is drawn doesn't count as quiet. After 20 seconds the wait gives up
      // with `false`.
      if (!(await page.evaluate(isDrawn))) lastChange = Date.now();
      if (unanswered.size === 0 && Date.now() - lastChange > quiet) return true;
    }
    return false;
  };
}

/**
 * Clicks the element with this name or text, else one that contains it.
 * @param {Page} page @param {string} name
 */
async function press(page, name) {
  // All exact matches come before the loose ones, so a text that is just `Save` wins over a button
  // `Save as`.
  const candidates = [true, false].flatMap((exact) => [
    page.getByRole('button', { name, exact }),
    page.getByLabel(name, { exact }),
    page.getByText(name, { exact }),
  ]);
  for (const candidate of candidates) {
    const first = candidate.filter({ visible: true }).first();
    if (await first.count()) return first.click({ timeout: 5000 });
  }
  throw new Error(`Nothing is named "${name}".`);
}

/** How much taller the window must be for the open dialog, or else the page, not to scroll. */
function hiddenHeight() {
  // Runs inside the page, so it can't use anything from this module. The last dialog in the
  // document is taken as the open one.
  const dialog = [...document.querySelectorAll('[role=dialog]')].at(-1);
  const scrollers = [...(dialog ?? document).querySelectorAll(dialog ? '*' : 'main, main *')]
    .concat(dialog ?? [])
    .filter((element) => /auto|scroll/.test(getComputedStyle(element).overflowY));
  if (!dialog) scrollers.push(document.documentElement);
  // The largest need is enough, since a taller window is expected to help the scrollers together,
  // not one by one.
  return Math.max(0, ...scrollers.map((one) => one.scrollHeight - one.clientHeight));
}

/** One row per state, if ImageMagick is installed. @param {string[]} pictures @param {string} file */
function makeSheet(pictures, file) {
  const tops = pictures.map((picture) => `${picture}[9999x1300+0+0]`);
  // Two widths and two themes give `4x`: four columns, and a new row for the next state.
  const tile = `${widths.length * themes.length}x`;
  const frame = ['-background', 'gray', '-bordercolor', 'gray', '-border', '8'];
  const layout = ['-mode', 'concatenate', '-gravity', 'north', '-tile', tile];
  // Without the program the status is `null`, so this returns false and doesn't throw.
  return spawnSync('montage', [...tops, '+repage', ...layout, ...frame, file]).status === 0;
}
