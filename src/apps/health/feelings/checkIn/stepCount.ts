/** The feeling, each level, the tags and the note; then each level's drawing, if the day can be drawn. */
export const stepCount = (levels: number, drawable: boolean): number =>
  levels + 3 + (drawable ? levels : 0);
