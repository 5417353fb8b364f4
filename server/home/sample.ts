import type { PlacedWidget } from '#/shell/home/dashboards.ts';
import { projectsOf } from '../chat/projects/projects.ts';
import type { Sample } from '../family.ts';
import { dashboardsOf } from './stored.ts';

/** Home in the order of a day, with rows of equal height at any time, and a dashboard for planning. */
export const writeSampleDashboards: Sample = ({ store }, owner) => {
  const stored = dashboardsOf(store, owner);
  // A data folder that is older than this sample may have the user's own layout.
  if (stored.get('all')) return;
  const theMove = projectsOf(store, owner)
    .list()
    .find(({ name }) => name === 'The move');
  const moveChats = { widget: 'chat/project-chats', option: theMove?.id, w: 6 } as const;
  stored.save('all', {
    version: 2,
    home,
    dashboards: [
      {
        id: 'planning',
        name: 'Planning',
        icon: 'icon:map',
        widgets: theMove ? [moveChats, ...planning] : planning,
      },
    ],
  });
};

// biome-ignore format: each line is a row of the wide layout.
const home: PlacedWidget[] = [
  { widget: 'issues/coming-up', w: 6 }, { widget: 'medicine/scheduled-doses', w: 6 },
  { widget: 'symptoms/recent-episodes', w: 6 }, { widget: 'health/feelings', w: 6 },
  { widget: 'meals/meals-and-macros', w: 6 },
  { widget: 'health/heart-rate', w: 12 },
  { widget: 'sleep/last-night', w: 4, h: 4 }, { widget: 'water/water', w: 4, h: 4 }, { widget: 'water/coffee', w: 4, h: 4 },
  { widget: 'time/running-timer', w: 4 }, { widget: 'exercise/planned-sessions', w: 4 }, { widget: 'exercise/from-your-watch', w: 4 },
  { widget: 'grocery/shopping-trips', w: 4 }, { widget: 'grocery/expiring-soon', w: 4 }, { widget: 'grocery/ready-to-cook', w: 4 },
  { widget: 'watch/watching-now', w: 12 },
  { widget: 'time/top-apps', w: 8, h: 5 }, { widget: 'wallet/balance', w: 4, h: 5 },
  { widget: 'notes/recent-pages', w: 6 }, { widget: 'journal/recent-entries', w: 6 },
  { widget: 'jobs/recent-postings', w: 6, h: 5 }, { widget: 'shopping/month', w: 6, h: 5 },
  { widget: 'watch/upcoming', w: 12 },
];

// biome-ignore format: as above.
const planning: PlacedWidget[] = [
  { widget: 'chat/recent-chats', w: 6 },
  { widget: 'chat/waiting', w: 4, h: 4 }, { widget: 'chat/projects', w: 4, h: 4 }, { widget: 'grocery/shopping-trips', w: 4, h: 4 },
  { widget: 'notes/recent-pages', w: 6, h: 4 }, { widget: 'wallet/balance', w: 6, h: 4 },
];
