/** A line on a place's picture. Its width and its points are shares of the picture's side. */
export interface Stroke {
  tool: 'pencil' | 'eraser';
  width: number;
  /** As seen on screen, also where the picture is mirrored. */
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
  /** Later ones lie over earlier ones; an eraser cuts only what came before it. */
  strokes: Stroke[];
}

export interface EpisodePhoto {
  uuid: string;
  taken_at: string;
}
