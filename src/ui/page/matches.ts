export interface TextPiece {
  /** The index in the text where the piece begins. */
  start: number;
  text: string;
  isMatch: boolean;
}

/** Splits a text at every match of the query, ignoring case. */
export function splitAtMatches(text: string, query: string): TextPiece[] {
  if (!query) return [{ start: 0, text, isMatch: false }];
  // Not by lower-casing both: that changes the length of some letters and would shift the matches.
  const literal = query.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
  const pieces: TextPiece[] = [];
  let start = 0;
  for (const [index, piece] of text.split(new RegExp(`(${literal})`, 'iu')).entries()) {
    if (piece) pieces.push({ start, text: piece, isMatch: index % 2 === 1 });
    start += piece.length;
  }
  return pieces;
}
