/*
 * Declares the home area of Health: its entry with the places to jump to, its two routes and its
 * section of the profile settings.
 */
import { HeartPulse } from 'lucide-react';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { type HealthArea, healthEntry } from '../area.ts';

/**
 * The import runs only when this function is called, which keeps the screens out of the code that
 * declares the area. The names passed to `screen` are exports of `screens.ts`.
 */
const screen = lazyScreens(() => import('./screens.ts'));

export const home: HealthArea = {
  entries: [
    healthEntry({
      id: 'health',
      label: 'Health',
      path: '/health',
      icon: HeartPulse,
      jumps: [
        { id: 'heart', label: 'Heart rate', path: '/health/heart' },
        { id: 'feeling', label: 'Feelings', path: '/health/feelings' },
        { id: 'body', label: 'Body', path: '/health/body' },
        { id: 'trends', label: 'Trends', path: '/health/trends' },
      ],
      // True for the check-in page alone, with or without a final slash:
      // `/health/feelings/check-in/` matches, `/health/feelings/check-in/2` does not.
      isFocused: (path) => /^\/health\/feelings\/check-in\/?$/.test(path),
    }),
  ],
  routes: [
    { path: 'health', Component: screen('HealthHomePage') },
    { path: 'health/trends', Component: screen('TrendsPage') },
  ],
  shell: { profileSection: { section: 'health', Content: screen('HealthSettingsSection') } },
};
