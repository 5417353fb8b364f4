/*
 * Cuts a text into pieces around the matches of a query and wraps matching pieces in mark
 * elements, leaving the others as plain strings.
 */
import styles from './MarkedMatches.module.css';
import { splitAtMatches } from './matches.ts';

interface MarkedMatchesProps {
  text: string;
  query: string;
  firstOnly?: boolean;
}

/** A text in which the matches of a search are highlighted. */
export function MarkedMatches({ text, query, firstOnly = false }: MarkedMatchesProps) {
  const pieces = splitAtMatches(text, query);
  // Compared by identity below, so with `firstOnly` later matches stay plain; without a match it
  // is undefined and marks nothing.
  const first = pieces.find(({ isMatch }) => isMatch);
  return pieces.map((piece) =>
    (firstOnly ? piece === first : piece.isMatch) ? (
      <mark key={piece.start} className={styles.match}>
        {piece.text}
      </mark>
    ) : (
      piece.text
    ),
  );
}
