/*
 * Made-up apps for running the shell in browser tests, covering its navigation, header, sidebar,
 * phone sheet and handling of parts that throw. In an app, entries describe how it appears in the
 * navigation, routes say what is drawn at a path, and shell adds parts around the page. The routes
 * here end in SamplePage, whose "place" text lets a test read the current address. Paths tie it
 * all together: the same path recurs in entries, routes, header rules and shell.spec.ts, so a
 * change to one has to be made in the others.
 */
import { useQuery } from '@tanstack/react-query';
import {
  BookOpen,
  Briefcase,
  Clock,
  MessageSquare,
  ShoppingBag,
  ShoppingBasket,
  SquareKanban,
  SquarePen,
} from 'lucide-react';
import { Link, useLocation, useParams } from 'react-router';
import { type App, type AppEntry, keepQueryWithin, type SheetLevel } from '#/ui/app/app.ts';
import type { Breadcrumb } from '#/ui/frame/breadcrumbs.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { saves } from './sampleSaves.tsx';
import { widgetSamples } from './sampleWidgets.tsx';

/** Shows its own path, with the controls that tests need around it. */
function SamplePage({ trail = [] }: { trail?: Breadcrumb[] }) {
  const { pathname, search } = useLocation();
  // The pull-to-refresh test counts requests to this URL to see whether a reload took place.
  // Returning the status gives the query a defined result without depending on the response body.
  const { data: reads } = useQuery({
    queryKey: ['reads'],
    queryFn: async () => (await fetch('/api/v1/iam/health')).status,
  });
  return (
    <PageFrame breadcrumbs={trail}>
      <p data-testid="place">{pathname + search}</p>
      <label>
        Amount <input inputMode="decimal" />
      </label>
      <label>
        Note <textarea />
      </label>
      <span hidden>{reads}</span>
      <div style={{ height: '120vh' }} />
    </PageFrame>
  );
}

function ThingPage() {
  const { id } = useParams();
  return (
    <SamplePage trail={[{ label: 'Shopping', path: '/shopping' }, { label: `Thing ${id}` }]} />
  );
}

function IssuePage() {
  // The default keeps phoneLabel a string. For /issues/AB-12 the heading reads "AB-12 Mend the
  // fence" on a computer and "AB-12" on a phone.
  const { id = '' } = useParams();
  const trail = [
    { label: 'Garden', path: '/issues?project=garden', icon: 'icon:leaf' },
    { label: `${id} Mend the fence`, phoneLabel: id, icon: 'icon:bug' },
  ];
  return <SamplePage trail={trail} />;
}

/**
 * Without a trail nothing is spread, and SamplePage falls back to its empty one.
 */
const page = (trail?: Breadcrumb[]) => <SamplePage {...(trail && { trail })} />;

const grocery: AppEntry = {
  id: 'grocery',
  label: 'Grocery',
  path: '/grocery',
  icon: ShoppingBasket,
  sections: [
    { id: 'today', label: 'Today', path: '/grocery', exact: true },
    { id: 'stock', label: 'Stock', path: '/grocery/inventory', also: ['/grocery/prepared-food'] },
    { id: 'recipes', label: 'Recipes', path: '/grocery/recipes' },
  ],
  // Matches /grocery/recipes/1/cook, with or without a final slash, but not /grocery/recipes/1.
  // The phone test expects neither the bottom bar nor the section picker there.
  isFocused: (path) => /^\/grocery\/recipes\/[^/]+\/cook\/?$/.test(path),
};

const issues: AppEntry = {
  id: 'issues',
  label: 'Issues',
  path: '/issues',
  icon: SquareKanban,
  sections: ['Board', 'Backlog'].map((label) => {
    // Board sits at the app's own path, which is also the start of /issues/backlog; hence the
    // exact match below.
    const path = label === 'Board' ? '/issues' : `/issues/${label.toLowerCase()}`;
    return {
      id: label.toLowerCase(),
      label,
      path,
      exact: true,
      href: keepQueryWithin('/issues', path),
    };
  }),
  headerTrail: { phoneBack: 'root' },
  // True for /issues/AB-12 but not for /issues/backlog, which has no capitals, hyphen or digits.
  hideSectionStrip: (path) => /^\/issues\/[A-Z]+-\d+$/.test(path),
  // The key is a section id, here the lower-cased label "Board".
  useSectionCounts: () => ({ board: 12 }),
};

const places: App = {
  entries: [
    issues,
    grocery,
    {
      id: 'shopping',
      label: 'Shopping',
      path: '/shopping',
      icon: ShoppingBag,
      headerTrail: { phoneBack: 'parent', phoneParentLabel: (path) => path !== '/shopping' },
    },
    { id: 'jobs', label: 'Jobs', path: '/jobs', icon: Briefcase },
    { id: 'time', label: 'Time', path: '/time', icon: Clock, useAttention: () => true },
  ],
  routes: [
    { path: 'grocery', element: page() },
    {
      path: 'grocery/inventory',
      element: page([{ label: 'Grocery', path: '/grocery' }, { label: 'Stock' }]),
    },
    { path: 'grocery/*', element: page() },
    { path: 'shopping', element: page([{ label: 'Shopping' }]) },
    { path: 'shopping/:id', element: <ThingPage /> },
    { path: 'issues', element: page([{ label: 'Board' }]) },
    { path: 'issues/backlog', element: page([{ label: 'Backlog' }]) },
    { path: 'issues/:id', element: <IssuePage /> },
    { path: 'jobs', element: page() },
    { path: 'time', element: page() },
  ],
};

function Broken(): never {
  throw new Error('A record that cannot be drawn');
}

/**
 * With no entries, chat is reached through mainPlace instead of the list of apps. The optional id
 * lets one route serve both /chat and /chat/abc.
 */
const chat: App = {
  entries: [],
  routes: [{ path: 'chat/:id?', element: page() }],
  shell: {
    mainPlace: {
      path: '/chat',
      sidebar: { label: 'New chat', icon: SquarePen },
      bottomBar: { label: 'Chat', icon: MessageSquare },
    },
    sidebar: { Content: () => <section aria-label="Chats">Recent chats</section> },
    services: [Broken],
    header: [
      { isFor: (path) => path === '/chat/abc', Middle: () => <strong>A chat about fences</strong> },
      { isFor: (path) => path === '/chat/broken', Middle: Broken, Actions: Broken },
    ],
  },
};

/** Nested pages: "garden" at the top, "fence" in "garden". */
const notes: App = {
  entries: [
    {
      id: 'notes',
      label: 'Notes',
      path: '/notes',
      icon: BookOpen,
      fillsWindow: (path) => path === '/notes/long',
    },
  ],
  routes: [
    { path: 'notes/*', element: page() },
    {
      path: 'notes/long',
      element: (
        <div data-testid="scroller" style={{ overflowY: 'auto' }}>
          {page()}
        </div>
      ),
    },
  ],
  shell: {
    sidebar: { under: '/notes', Content: () => <section aria-label="Pages">All pages</section> },
    phoneSheet: {
      kind: 'notes',
      under: '/notes',
      buttonLabel: 'Pages',
      title: 'Notes pages',
      // An empty level is the top. On /notes/fence the sheet starts one level down, in garden,
      // where fence is listed, so there is a level to go back up to.
      useFirstLevels: (path) => (path === '/notes/fence' ? [{}, { id: 'garden' }] : [{}]),
      // No level gives an empty title, a level without an id gives "Notes", and { id: 'garden' }
      // gives "garden".
      useLevelTitle: (level) => (level ? (level.id ?? 'Notes') : ''),
      Panel: NotesPanel,
    },
  },
};

/**
 * The top level lists garden, and a level with an id lists fence. The links leave for another
 * page, while the button pushes a level and stays in the sheet.
 */
function NotesPanel({ level, onPush }: { level: SheetLevel; onPush: (level: SheetLevel) => void }) {
  const page = level.id ? 'fence' : 'garden';
  return (
    <nav aria-label={`Pages in ${level.id ?? 'Notes'}`} style={{ padding: 16 }}>
      <Link to={`/notes/${page}`}>{page}</Link>
      <Link to="/chat/abc" data-chat-row>
        A chat
      </Link>
      <button type="button" onClick={() => onPush({ id: page })}>
        Sub-pages of {page}
      </button>
    </nav>
  );
}

export const sampleApps: readonly App[] = [places, chat, notes, saves, widgetSamples];
