/*
 * Frames the watch screens: the routed screen sits inside an undo bar, and the credits for the
 * metadata sources follow below it on each of them.
 */
import { useState } from 'react';
import { Outlet, useLocation } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { UndoBar } from './UndoBar.tsx';
import styles from './WatchLayout.module.css';

const tmdb = 'https://www.themoviedb.org';
const tmdbLogo = `${tmdb}/assets/2/v4/logos/v2/blue_short-8e7b30f73a4020692ccca9c88bafe5dcb6f8a62a4c6bc55cd9ba82bb2cd95f6c.svg`;

/**
 * The path is the key of the undo bar, so going to another path mounts the bar and the screen in
 * it afresh. An undo offered on the previous screen disappears with it, as does the screen's local
 * state. A change of only the query string keeps both.
 */
export function WatchLayout() {
  return (
    <PageFrame>
      <div className={styles.screen}>
        <UndoBar key={useLocation().pathname}>
          <Outlet />
        </UndoBar>
      </div>
      <MetadataCredits />
    </PageFrame>
  );
}

/** The wording is required by the providers. */
function MetadataCredits() {
  // Turns false when the logo fails to load, and the link then shows the name as text, so the
  // credit stays readable.
  const [hasLogo, setHasLogo] = useState(true);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a footer inside main has no role that could be named
    <footer role="group" aria-label="Metadata credits" className={styles.credits}>
      <p>
        Movie metadata from{' '}
        <OutsideLink href="https://www.stremio.com">Cinemeta / Stremio</OutsideLink>. Anime metadata
        from <OutsideLink href="https://jikan.moe">Jikan</OutsideLink> / MyAnimeList. Title details
        link to their source.
      </p>
      <OutsideLink href={tmdb}>
        {hasLogo ? (
          <img
            src={tmdbLogo}
            alt="TMDB"
            loading="lazy"
            referrerPolicy="no-referrer"
            onError={() => setHasLogo(false)}
          />
        ) : (
          'TMDB'
        )}
      </OutsideLink>
      <p>
        <OutsideLink href="https://www.tvmaze.com">TVmaze</OutsideLink> metadata is provided under
        CC BY-SA. Original artwork belongs to its creators.
      </p>
      <p>
        This product uses the <OutsideLink href={tmdb}>TMDB API</OutsideLink> but is not endorsed or
        certified by TMDB.
      </p>
    </footer>
  );
}
