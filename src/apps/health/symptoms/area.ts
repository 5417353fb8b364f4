/*
 * Declares the symptoms' menu entry, routes and widget for the Health app. Pages and widgets are
 * named here but imported only on demand, so that listing them doesn't load their code.
 */
import { Zap } from 'lucide-react';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { type HealthArea, healthEntry } from '../area.ts';

/**
 * Two separate imports, so that showing the widget doesn't ask for the module of the pages.
 */
const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));
/**
 * Made once and used by two routes each. With a component per route, React would have to mount the
 * page anew when the path changes between them.
 */
const Setup = screen('SymptomSetupRoute');
const History = screen('SymptomHistoryRoute');

export const symptoms: HealthArea = {
  entries: [healthEntry({ id: 'symptoms', label: 'Symptoms', path: '/symptoms', icon: Zap })],
  routes: [
    { path: 'symptoms', Component: screen('SymptomsPage') },
    {
      path: 'symptoms/:symptom',
      children: [
        { index: true, Component: screen('SymptomRoute') },
        { path: 'setup/:section?', Component: Setup },
        { path: 'setup/groups/:group', Component: Setup },
        { path: 'history', Component: History },
        { path: 'history/places/:place', Component: History },
        { path: 'new', Component: screen('PlaceWizard') },
        { path: 'episodes/:episode', Component: screen('EpisodePage') },
        { path: 'episodes/:episode/draw', Component: screen('EpisodeDrawPage') },
      ],
    },
  ],
  widgets: [
    {
      id: 'symptoms/recent-episodes',
      app: 'symptoms',
      name: 'Recent episodes',
      w: 6,
      h: 4,
      usualHeight: 570,
      height: 'list',
      actions: ['New <symptom>', 'Add symptom'],
      Content: widget('RecentEpisodesWidget'),
    },
  ],
};
