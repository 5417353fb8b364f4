/*
 * Sample widgets for a dashboard, in differing sizes and states: lists, a loading card, short
 * notices and one that throws. They are handed to the shell as an app that has widgets but no
 * entries or routes, and each names the app it belongs to by id. Two of them share RecentPages as
 * their content.
 */
import type { App, AppEntry, WidgetDefinition } from '#/ui/app/app.ts';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';

const pages = [
  'Seeds to order',
  'Fence posts',
  'Bread',
  'Books for the train',
  'Lisbon',
  'Letters',
];

/**
 * The figure counts the whole list, "6 pages", while useWidgetRows decides how many of its rows
 * are drawn. The names serve as React keys, so they must stay unique.
 */
function RecentPages({ app }: { app: AppEntry }) {
  return (
    <WidgetCard
      app={app}
      figure={`${pages.length} pages`}
      actions={<WidgetLink to="/notes">New page</WidgetLink>}
    >
      {pages.slice(0, useWidgetRows(3)).map((name) => (
        <WidgetListRow key={name} to="/notes" name={name} detail="in Garden" end="yesterday" />
      ))}
    </WidgetCard>
  );
}

const projects = Array.from({ length: 70 }, (_, index) => ({
  id: `p${index + 1}`,
  name: `Chats in Project ${index + 1}`,
}));

/** Widgets of every kind: growing and fixed, with and without actions, one per thing, and broken. */
const widgets: WidgetDefinition[] = [
  {
    id: 'chat/project-chats',
    app: 'chat',
    name: 'Chats in a project',
    w: 4,
    h: 4,
    height: 'list',
    actions: ['New chat'],
    perOption: {
      prompt: 'Press to choose the project.',
      question: 'Which project’s chats should it show?',
      // Names cover all 70 projects, but only the first seven are offered as choices. Cutting nine
      // characters removes "Chats in ", so p1 is offered as "Project 1"; a new wording of the
      // names needs a new number here.
      useNames: () => projects,
      useChoices: () =>
        projects
          .slice(0, 7)
          .map(({ id, name }) => ({ id, label: name.slice(9), detail: '2 chats' })),
    },
    Content: RecentPages,
  },
  {
    id: 'grocery/shopping-trips',
    app: 'grocery',
    name: 'Shopping trips',
    w: 4,
    h: 3,
    height: false,
    actions: [],
    Content: ({ app }) => <WidgetCard app={app}>No shopping trip under way.</WidgetCard>,
  },
  {
    id: 'notes/recent-pages',
    app: 'notes',
    name: 'Recent pages',
    w: 6,
    h: 4,
    height: 'list',
    actions: ['New page'],
    Content: RecentPages,
  },
  {
    id: 'jobs/recent-postings',
    app: 'jobs',
    name: 'Recent postings',
    w: 6,
    h: 4,
    height: 'list',
    actions: ['Add a role'],
    Content: ({ app }) => <WidgetCard app={app} loading />,
  },
  {
    id: 'time/top-apps',
    app: 'time',
    name: 'Top apps this week',
    w: 8,
    h: 5,
    height: 'list',
    actions: [],
    Content: ({ app }) => (
      <WidgetCard app={app}>
        <div style={{ height: 180 }}>No apps recorded this week.</div>
      </WidgetCard>
    ),
  },
  {
    id: 'shopping/month',
    app: 'shopping',
    name: 'Shopping',
    w: 4,
    h: 4,
    height: false,
    actions: [],
    // Throws while rendering, so the failure arises inside the widget and not when this list is
    // built.
    Content: () => {
      throw new Error('A record that cannot be drawn');
    },
  },
];

export const widgetSamples: App = { entries: [], routes: [], widgets };
