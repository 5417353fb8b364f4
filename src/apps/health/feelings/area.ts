/*
 * Registers Feelings with the health app: its routes, its widget, and the phone parts for the
 * shell. Everything is behind a dynamic import, so the code of a screen or widget is fetched apart
 * from this registration.
 */
import { lazyService } from '#/ui/app/lazyService.tsx';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import type { HealthArea } from '../area.ts';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));
/**
 * Both phone parts come from one module and are picked by export name; the union type keeps the
 * name to those two.
 */
const onPhone = (name: 'FeelingsPhoneSync' | 'FeelingsRemindersSwitch') =>
  lazyService('feelingsPhone', async () => (await import('./phone/pieces.ts'))[name]);

/**
 * The set-up route has two optional parameters, so the same page opens with neither, with a kind,
 * or with a kind and a definition.
 */
export const feelings: HealthArea = {
  routes: [
    { path: 'health/feelings', Component: screen('FeelingsPage') },
    { path: 'health/feelings/check-in', Component: screen('FeelingCheckInPage') },
    { path: 'health/feelings/why/:moment', Component: screen('FeelingWhyPage') },
    { path: 'health/feelings/move', Component: screen('MoveLevelPage') },
    { path: 'health/feelings/draw', Component: screen('DrawDayPage') },
    { path: 'health/feelings/setup/:kind?/:definition?', Component: screen('FeelingsSetupPage') },
  ],
  widgets: [
    {
      id: 'health/feelings',
      app: 'health',
      name: 'Right now I feel',
      w: 6,
      h: 5,
      usualHeight: 242,
      height: 'list',
      actions: ['Feelings'],
      Content: widget('RightNowFeelingsWidget'),
    },
  ],
  shell: {
    services: [onPhone('FeelingsPhoneSync')],
    phoneSettings: [onPhone('FeelingsRemindersSwitch')],
  },
};
