/**
 * The position of a picture behind the circle: the offset between their centres, in diameters of the
 * circle, and the scale relative to the smallest size that covers the circle.
 */
export interface Crop {
  x: number;
  y: number;
  zoom: number;
}

export interface Size {
  width: number;
  height: number;
}

export const startCrop: Crop = { x: 0, y: 0, zoom: 1 };
export const largestZoom = 3;

/** Limits the crop so that the picture always fills the square around the circle. */
export function clampCrop({ x, y, zoom }: Crop, picture: Size): Crop {
  const allowedZoom = clamp(zoom, 1, largestZoom);
  const { width, height } = scaledSize(picture, allowedZoom);
  return {
    x: clamp(x, -(width - 1) / 2, (width - 1) / 2),
    y: clamp(y, -(height - 1) / 2, (height - 1) / 2),
    zoom: allowedZoom,
  };
}

/** The picture's position and size, as fractions of the frame. */
export function pictureBox({ x, y, zoom }: Crop, picture: Size) {
  const { width, height } = scaledSize(picture, zoom);
  return { left: 0.5 + x - width / 2, top: 0.5 + y - height / 2, width, height };
}

/** The part of the picture inside the frame, in pixels of the picture. */
export function sourceSquare(crop: Crop, picture: Size) {
  const { left, top } = pictureBox(crop, picture);
  const side = Math.min(picture.width, picture.height) / crop.zoom;
  return { left: -left * side, top: -top * side, side };
}

function scaledSize({ width, height }: Size, zoom: number): Size {
  const shorter = Math.min(width, height);
  return { width: (width / shorter) * zoom, height: (height / shorter) * zoom };
}

function clamp(value: number, least: number, most: number): number {
  return Math.min(most, Math.max(least, value));
}
