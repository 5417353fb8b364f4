/*
 * Draws the pictures of the leg and its parts from one figure of both legs. Front and back share
 * the outline and differ in the lines cut out of it; a zoom then brings the wanted heights into
 * the square.
 */
import { bothSides, lines, mirror, moved, picture, shape, symmetric, zoom } from './pen.ts';

/**
 * Only the right half. It has to begin and end on the middle line, x = 256, because `symmetric`
 * does not mirror the first and last points.
 */
const body =
  symmetric(`256,10! 312,10! 318,45 333,90 338,135 333,190 323,240 319,272 323,305 326,335
  317,385 306,430 308,448 307,458 318,478 329,494 321,503 298,504 281,502 275,488 278,462 275,446
  279,428 274,385 267,340 272,305 268,275 268,245 262,195 259,150 256,138!`);

const front =
  bothSides(
    lines(3, '322,80 290,110 260,138') +
      lines(2.5, '282,262 294,254 306,262 | 281,274 286,286 294,290 302,286 307,274') +
      lines(2, '291,494 291,504 | 300,495 301,504 | 308,494 310,504 | 316,493 319,502'),
  ) + lines(6, '256,34 256,37');

/**
 * Kept apart from `front`, as only the shin picture shows it.
 */
const shinBone = bothSides(lines(2, '296,312 295,360 291,412'));

const back =
  lines(3, '256,10 256,46 | 256,78 256,140') +
  bothSides(
    lines(3, '256,122 267,143 294,151 324,140') +
      lines(2.5, '279,274 294,278 309,274') +
      lines(2, '280,232 281,250 278,264 | 310,232 307,250 310,264') +
      lines(2, '275,346 284,364 295,352! 306,360 317,342'),
  );

/** A band across the left leg, between two heights. */
const band = (top: number, bottom: number) =>
  shape(
    `258,${top + 6}! 295,${top} 340,${top + 8}! 340,${bottom - 8}! 295,${bottom} 258,${bottom - 6}!`,
  );

/**
 * An unfinished outline, from between the legs out to the hip; each picture adds its own lower
 * edge.
 */
const fromGroin = '256,141! 290,110 322,80! 350,70!';

/**
 * The zoom of the knee starts at height 100 and stretches heights by 1.5, so its band from 240 to
 * 306 appears from 210 to 309. The back of the knee mirrors its band, since the left leg is on the
 * left from behind.
 */
export const legs = {
  leg: picture({ body, cuts: front, place: shape(`${fromGroin} 350,512! 256,512!`) }),
  thigh: picture({
    body,
    cuts: front,
    view: zoom(18, 1.55, 1.7),
    place: shape(`${fromGroin} 350,246! 295,244 256,250!`),
  }),
  knee: picture({ body, cuts: front, view: zoom(100, 1.5, 2.1), place: band(240, 306) }),
  shin: picture({ body, cuts: front + shinBone, view: zoom(226, 1.8, 2.1), place: band(300, 432) }),
  'back-of-knee': picture({
    body,
    cuts: back,
    view: zoom(76, 1.5, 2.1),
    place: moved(mirror, band(240, 310)),
  }),
};
