// Takes pictures of a running Ostrel, signed in as the sample user, to look at:
//   node e2e/look.js http://127.0.0.1:4600 /tmp/pictures / /wallet
// Each path at 390 and 1280 px, in both themes.
import { mkdirSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.js';

const [address = '', folder = '', ...paths] = process.argv.slice(2);
mkdirSync(folder, { recursive: true });
const browser = await chromium.launch({ executablePath: findChromium() });
const answer = await fetch(`${address}/api/v1/iam/auth/password/sign-in`, {
  method: 'POST',
  headers: { 'Content-Type': 'application/json' },
  body: JSON.stringify({ login: 'demo', password: process.env.DEMO_PASSWORD ?? 'demo' }),
});
const { data } = await answer.json();

for (const theme of ['default', 'dark']) {
  for (const width of [390, 1280]) {
    const phone = width === 390;
    const context = await browser.newContext({
      viewport: { width, height: phone ? 844 : 800 },
      hasTouch: phone,
      isMobile: phone,
      locale: 'en-GB',
    });
    await context.addInitScript(
      ([pair, chosen]) => {
        localStorage.setItem('ostrel-ui-theme', chosen);
        if (localStorage.getItem('ostrel-auth-token')) return;
        localStorage.setItem('ostrel-auth-token', pair.access_token);
        localStorage.setItem('ostrel-refresh-token', pair.refresh_token);
      },
      /** @type {const} */ ([data, theme]),
    );
    const page = await context.newPage();
    page.on('pageerror', (error) => console.error(error));
    for (const path of paths) {
      await page.goto(address + path, { waitUntil: 'networkidle' });
      // On a busy machine the network rests while the page is still being put together.
      await page.waitForFunction(() => {
        const text = document.querySelector('main')?.textContent;
        return text && !/Loading[^.]*…/.test(text);
      });
      const name = path.replaceAll(/\W+/g, '-').replaceAll(/^-|-$/g, '') || 'home';
      const file = `${folder}/${name}-${width}-${theme === 'dark' ? 'dark' : 'light'}.png`;
      await page.screenshot({ path: file });
      console.log(file);
    }
    await context.close();
  }
}
await browser.close();
