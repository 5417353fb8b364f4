/*
 * Shows the library's start page as five rails, each with its own read and its own link to the
 * search page. The rails load independently, so one can fail while the others are shown. A search
 * in the header leads to the search page with the text as q.
 */
import { Link, useNavigate } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useFramesToWait } from '#/ui/page/AFrameLater.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useRail } from '../client.ts';
import type { WatchKind, WatchStatus } from '../records.ts';
import { TitleRail } from './TitleRail.tsx';
import { WatchLibraryHeader } from './WatchLibraryHeader.tsx';

export function WatchLibraryPage() {
  const navigate = useNavigate();
  const onPhone = useDeviceClass() === 'mobile';
  // Each useRailOf call is a hook, so the calls must stay unconditional and in the same order.
  const rails = [
    { title: 'Continue watching', watching: true, ...useRailOf({ status: 'watching' }) },
    {
      title: 'Up next from your watchlist',
      things: 'in watchlist',
      priority: true,
      ...useRailOf({ status: 'watchlist' }),
    },
    { title: 'Movies', things: 'movies', ...useRailOf({ kind: 'movie' }) },
    { title: 'TV shows', things: 'shows', ...useRailOf({ kind: 'tv' }) },
    { title: 'Anime', things: 'anime', ...useRailOf({ kind: 'anime' }) },
  ];

  // Each rail is rendered one frame after the one above it.
  const drawn = rails.length - useFramesToWait(rails.length - 1);
  // Only this rail shows the loading text, so it isn't repeated five times. It is -1 once no read
  // is pending.
  const firstPending = rails.findIndex(({ read }) => read.isPending);

  // While four frames remain, drawn is 1, and the rails from index 1 on are passed undefined even
  // if their data has arrived. The notice for an empty library needs all five reads to have data:
  // a pending or failed one gives undefined, which is not 0.
  return (
    <>
      <WatchLibraryHeader
        title="Your library"
        onSearch={(q) => navigate(`/watch/search?${new URLSearchParams({ q })}`)}
      />
      {onPhone && (
        <Button asChild variant="ghost">
          <Link to="/watch/search?view=list">Browse all titles</Link>
        </Button>
      )}
      {rails.every(({ read }) => read.data?.items.length === 0) && (
        <Notice tone="info">No titles here yet. Find a title or add one manually.</Notice>
      )}
      {rails.map(({ read, ...rail }, index) => (
        <Loaded
          key={rail.title}
          read={{ ...read, data: index < drawn ? read.data : undefined }}
          loading={index === firstPending ? 'Loading your library…' : null}
          failed={`Could not load ${rail.title.toLowerCase()}.`}
          guess={270}
        >
          {(data) => <TitleRail {...rail} data={data} />}
        </Loaded>
      ))}
    </>
  );
}

/**
 * One filter serves both the read and the link: { kind: 'tv' } leads to /watch/search?kind=tv, and
 * readWatchFilters on the search page reads the same names.
 */
function useRailOf(filter: { status: WatchStatus } | { kind: WatchKind }) {
  return { read: useRail(filter), to: `/watch/search?${new URLSearchParams(filter)}` };
}
