/** A line on a place's picture. Its width and points are relative to the side of the picture. */
export interface Stroke {
  tool: 'pencil' | 'eraser';
  width: number;
  /** As seen on screen, even where the picture is mirrored. */
  points: StrokePoint[];
}

export interface StrokePoint {
  x: number;
  y: number;
}

export const strokeWidths = { pencil: 0.04, eraser: 0.07 } as const;
export const mostStrokes = 300;
export const mostStrokePoints = 5000;
export const mostPhotoBytes = 20 * 1024 * 1024;

export interface EpisodeMedia {
  /** One for each day on which it was saved, oldest first. */
  drawings: Drawing[];
  photos: EpisodePhoto[];
}

export interface Drawing {
  date: string;
  /** Later strokes cover earlier ones; an eraser only cuts those before it. */
  strokes: readonly Stroke[];
}

export interface EpisodePhoto {
  uuid: string;
  taken_at: string;
  /** While it is on its way to the server. */
  file?: File;
}
