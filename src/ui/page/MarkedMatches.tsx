import styles from './MarkedMatches.module.css';
import { splitAtMatches } from './matches.ts';

/** A text in which what was searched for is marked. */
export function MarkedMatches({ text, query }: { text: string; query: string }) {
  return splitAtMatches(text, query).map((piece) =>
    piece.isMatch ? (
      <mark key={piece.start} className={styles.match}>
        {piece.text}
      </mark>
    ) : (
      piece.text
    ),
  );
}
