/*
 * Describes the Time app as one object: its navigation entry, routes, widgets and a background
 * service. Pages, widgets and the tray service are named here but imported inside functions, so
 * their modules load only when those functions run. The attention hook is the exception and is
 * imported directly.
 */
import { Clock } from 'lucide-react';
import type { App } from '#/ui/app/app.ts';
import { lazyService } from '#/ui/app/lazyService.tsx';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { useRecordingAttention } from './recording/useRecorderCheck.ts';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));

/**
 * Section paths start with a slash and route paths do not, but they must name the same places.
 * '/time' is also the start of the other section paths, hence `exact` on Week. The
 * 'time/settings/computer' route has no section of its own.
 */
export const time: App = {
  senders: () => import('./screens.ts'),
  entries: [
    {
      id: 'time',
      label: 'Time',
      path: '/time',
      icon: Clock,
      sections: [
        { id: 'week', label: 'Week', path: '/time', exact: true },
        { id: 'day', label: 'Day', path: '/time/day' },
        { id: 'rules', label: 'Rules', path: '/time/rules' },
        { id: 'settings', label: 'Settings', path: '/time/settings' },
      ],
      useAttention: useRecordingAttention,
    },
  ],
  routes: [
    { path: 'time', Component: screen('TimeWeekPage') },
    { path: 'time/day', Component: screen('TimeDayPage') },
    { path: 'time/rules', Component: screen('TimeRulesPage') },
    { path: 'time/settings', Component: screen('TimeSettingsPage') },
    { path: 'time/settings/computer', Component: screen('RecordingCheckPage') },
  ],
  widgets: [
    {
      id: 'time/running-timer',
      app: 'time',
      name: 'Running timer',
      w: 4,
      h: 3,
      usualHeight: 136,
      height: false,
      actions: ['Start a timer'],
      Content: widget('RunningTimerWidget'),
    },
    {
      id: 'time/top-apps',
      app: 'time',
      name: 'Top apps this week',
      w: 8,
      h: 5,
      height: 'list',
      actions: [],
      Content: widget('TopAppsWidget'),
    },
  ],
  shell: {
    services: [
      lazyService('desktop', async () => (await import('./timer/TrayTimerSync.ts')).TrayTimerSync),
    ],
  },
};
