import { createContext, type ReactNode, useContext, useState } from 'react';
import styles from './failurePlaces.module.css';

const placeId = 'read-failures';
const PlaceInDialog = createContext<HTMLElement | null>(null);

/** Where it is said what could not be read: in the header, or at the top of the dialog. */
export const useFailurePlace = () => useContext(PlaceInDialog) ?? document.getElementById(placeId);

export const ReadFailuresPlace = () => <div ref={sayOnce} id={placeId} className={styles.place} />;

/** What is said there, before the button that may follow it. */
export const failureWords = styles.words;

/** Goes around the contents of a dialog, in its frame: the header is behind it. */
export function ReadFailuresInDialog({ children }: { children: ReactNode }) {
  const [place, setPlace] = useState<HTMLElement | null>(null);
  return (
    <PlaceInDialog value={place}>
      {children}
      <div ref={setPlace} className={styles.inDialog} />
    </PlaceInDialog>
  );
}

/** Many rows may say the same. */
function sayOnce(place: HTMLElement | null) {
  if (!place) return;
  new MutationObserver(() => {
    const said = new Set<string>();
    for (const one of place.children) {
      one.toggleAttribute('hidden', said.has(one.textContent));
      said.add(one.textContent);
    }
  }).observe(place, { childList: true, characterData: true, subtree: true });
}
