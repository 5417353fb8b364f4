/*
 * Checks that a crop is limited so that the picture still covers the frame, and that the frame
 * maps to the right pixels of the picture.
 */
import { expect, test } from 'vitest';
import { type Crop, clampCrop, pictureBox, sourceSquare, startCrop } from './crop.ts';

const tall = { width: 1000, height: 2000 };
const square = { width: 800, height: 800 };

test.each<[Crop, typeof tall, Crop]>([
  [{ x: 0.3, y: 0.9, zoom: 1 }, tall, { x: 0, y: 0.5, zoom: 1 }],
  [{ x: -5, y: 5, zoom: 9 }, square, { x: -1, y: 1, zoom: 3 }],
  [{ x: 0, y: -0.2, zoom: 0.5 }, tall, { x: 0, y: -0.2, zoom: 1 }],
])('%o is limited to %3$o, which covers the circle', (wished, picture, allowed) => {
  const crop = clampCrop(wished, picture);
  // Adding 0 turns -0 into 0, which `toEqual` tells apart; the limit `-(width - 1) / 2` is -0 for
  // a picture as wide as the frame.
  expect([crop.x + 0, crop.y, crop.zoom]).toEqual([allowed.x, allowed.y, allowed.zoom]);
});

test('the cropped part is the one visible in the frame', () => {
  expect(pictureBox(startCrop, tall)).toEqual({ left: 0, top: -0.5, width: 1, height: 2 });
  // One frame is 1000 pixels wide here, so the half frame hidden above is 500 pixels. `left` isn't
  // compared, as it comes out as -0.
  expect(sourceSquare(startCrop, tall)).toMatchObject({ top: 500, side: 1000 });
  // The bottom right corner of the picture.
  expect(sourceSquare({ x: -0.5, y: -0.5, zoom: 2 }, square)).toEqual({
    left: 400,
    top: 400,
    side: 400,
  });
});
