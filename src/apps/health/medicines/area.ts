/*
 * Describes medicines to the health app as one object: a menu entry, routes, a widget and a
 * background service. The widget's content and the reminder service sit behind dynamic imports, so
 * importing this object does not itself load their modules.
 */
import { Pill } from 'lucide-react';
import { lazyService } from '#/ui/app/lazyService.tsx';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { type HealthArea, healthEntry } from '../area.ts';
import { MedicineSheet, screen } from './lazyScreens.ts';

const widget = lazyScreens(() => import('./widgets.ts'));

/**
 * The fixed paths share their shape with `medicine/:uuid`. React Router ranks a fixed segment
 * above a parameter, so `/medicine/count` does not open a medicine with the uuid "count". The path
 * of the jump has to match its route.
 */
export const medicines: HealthArea = {
  entries: [
    healthEntry({
      id: 'medicine',
      label: 'Medicine',
      path: '/medicine',
      icon: Pill,
      jumps: [{ id: 'reminders', label: 'Medicine reminders', path: '/medicine/reminders' }],
    }),
  ],
  routes: [
    { path: 'medicine', Component: screen('MedicinesPage') },
    { path: 'medicine/count', Component: screen('MedicineCountPage') },
    { path: 'medicine/reminders', Component: screen('MedicineRemindersPage') },
    { path: 'medicine/:uuid', Component: screen('MedicinePage') },
  ],
  widgets: [
    {
      id: 'medicine/scheduled-doses',
      app: 'medicine',
      name: 'Scheduled doses',
      w: 6,
      h: 4,
      usualHeight: 222,
      height: 'list',
      actions: ['Took something', 'Add medicine'],
      Content: widget('ScheduledDosesContent'),
    },
  ],
  shell: {
    services: [
      lazyService(
        'medicineReminders',
        async () => (await import('./reminders/MedicineRemindersSync.ts')).MedicineRemindersSync,
      ),
    ],
  },
  MedicineSheet,
};
