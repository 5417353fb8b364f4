export interface TextPiece {
  /** Where in the text it begins. */
  start: number;
  text: string;
  isMatch: boolean;
}

/** Cuts a text at every occurrence of the query, whatever the letters' case. */
export function splitAtMatches(text: string, query: string): TextPiece[] {
  if (!query) return [{ start: 0, text, isMatch: false }];
  // Not by lower-casing both: that changes the length of some letters, and the marks would slip.
  const literal = query.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
  const pieces: TextPiece[] = [];
  let start = 0;
  for (const [index, piece] of text.split(new RegExp(`(${literal})`, 'iu')).entries()) {
    if (piece) pieces.push({ start, text: piece, isMatch: index % 2 === 1 });
    start += piece.length;
  }
  return pieces;
}
