/*
 * Walks through the app's screens from several starting points and gathers what is wrong with
 * each: faults seen by the watcher, layout that is too wide, and accessibility findings. A
 * signed-in user's screens are checked in two sizes, then opened again with their reads failing,
 * where each has to say so. A user without records gets the same walk on a narrow phone only.
 */
import type { Page } from '@playwright/test';
import { accessibilityFindings, expect, test } from './test.ts';
import { computer, walk, walks, watch } from './walk.ts';

/** Forms and menus that work even if nothing can be loaded. */
const needNoReads =
  /^\/(apps|search|exercise\/routines\/new|grocery\/(recipes\/new|inventory\/scan)|watch\/find)$/;

const narrowPhone = { width: 360, height: 740 };

// Ten minutes for each test, as one test visits many screens.
test.describe.configure({ timeout: 600_000 });

for (const roots of walks) {
  test(`every screen under ${roots.join(', ')} works, and shows an error if its data can't be loaded`, async ({
    signedIn: page,
    server,
  }) => {
    const { faults, rest } = watch(page, server);
    const screens = await walk(page, roots, rest, async (screen) => {
      for (const size of [computer, narrowPhone]) {
        await page.setViewportSize(size);
        await rest();
        faults.push(...(await layoutFaults(page)), ...(await accessibilityFindings(page)));
        // Emptying the array in place reports a fault for one screen and size only, and the soft
        // check lets the walk go on after it.
        expect.soft(faults.splice(0), `${screen} at ${size.width} px`).toEqual([]);
      }
    });

    // Takes effect from the next page load, so it comes after the walk, and each screen below is
    // loaded afresh.
    await page.addInitScript(failReads);
    for (const screen of screens.filter((screen) => !needNoReads.test(screen))) {
      await page.goto(screen);
      await expect.soft(page.getByRole('main'), screen).toContainText(/could( not|n.t)/i);
      expect.soft(await layoutFaults(page), `${screen}, failing`).toEqual([]);
    }
  });

  test(`every screen under ${roots.join(', ')} works for a user without records`, async ({
    newcomer: page,
    server,
  }) => {
    const { faults, rest } = watch(page, server);
    await walk(page, roots, rest, async (screen) => {
      await page.setViewportSize(narrowPhone);
      await rest();
      faults.push(...(await layoutFaults(page)), ...(await accessibilityFindings(page)));
      expect.soft(faults.splice(0), screen).toEqual([]);
    });
  });
}

/** Not with a Playwright route, or each screen would fetch and compile all scripts again. */
function failReads(): void {
  // Runs inside the page, so it can use nothing from outside its own body.
  const { fetch } = window;
  window.fetch = (address, options) => {
    // Scripts and the session's own requests pass: /api/v1/iam/user/me does, /api/v1/fitness/goal
    // does not.
    const isSpared = !/\/api\/v1\/(?!iam\/(health|auth\/.*|user\/me)$)/.test(String(address));
    return isSpared ? fetch(address, options) : Promise.reject(new TypeError('Failed to fetch'));
  };
}

function layoutFaults(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const width = document.documentElement.scrollWidth;
    const broken = document.querySelector('main')?.textContent?.includes('could not be shown');
    // A check that finds nothing gives false or undefined, which the filter drops. At 360 px, a
    // page of 412 px gives "412 px wide".
    return [width > innerWidth && `${width} px wide`, broken && 'could not be shown'].filter(
      (fault) => typeof fault === 'string',
    );
  });
}
