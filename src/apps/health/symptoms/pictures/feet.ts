/*
 * Draws the pictures of the foot and its parts as SVG strings. A few outlines and sets of lines
 * are drawn once and combined, moved or mirrored for several pictures. In each picture `body` is
 * the figure, `cuts` are the lines taken out of it and `place` is the area to highlight, which may
 * be drawn roughly because it is clipped to the body.
 */
import { lines, mirror, moved, nail, outlines, picture, shape } from './pen.ts';

/** A left foot from above: the big toe is on the right. */
const toes = `164,176 165,148 178,134 191,144 195,160! 192,128 196,106 209,97 221,109 223,134! 221,102
  226,79 240,71 252,84 253,116! 252,84 257,58 272,50 285,64 287,108! 290,84 293,54 316,38 340,54 345,92
  343,124`;

/**
 * The points run up the left edge, across the toes from the smallest to the big one, and down the
 * right edge. `toes` has to keep that direction, or the outline would cross itself.
 */
const fromAbove =
  shape(`204,512! 208,456 198,420 203,384 193,322 177,258 166,210 ${toes} 354,168 347,220
  330,280 323,345 333,402 324,442 326,512!`);

/**
 * The nails go from the big toe to the smallest, and the lines after them mark the gaps between
 * the toes.
 */
const nailsAndGaps =
  outlines(
    4,
    nail(317, 68, 30, 32, 0) +
      nail(270, 71, 16, 18, 0) +
      nail(238, 91, 15, 16, 0) +
      nail(208, 116, 13, 14, 0) +
      nail(179, 152, 11, 12, -4),
  ) + lines(5, '287,84 288,132 | 253,92 255,138 | 222,116 226,154 | 193,146 199,178');

const top =
  nailsAndGaps +
  lines(4, '224,404 264,392 306,400 | 312,180 296,260 280,330 | 240,196 250,265 256,330');

/**
 * Ends without a "!", so that a picture can add one and turn the last point into a corner.
 */
const toeRoots = '150,200 200,184 250,150 300,138 360,138';

/** From below, so the big toe is on the left once it is mirrored. */
const fromBelow =
  shape(`262,494 218,478 200,432 198,372 188,310 173,252 164,210 ${toes} 356,168 350,218
  322,270 308,325 316,385 322,436 304,478`);

/** A left foot from its outer side, with the right one a step ahead behind it. */
const fromTheSide = `304,-40! 312,90 316,190 306,258 270,304 212,344 155,372 106,386 70,392 52,406 58,422
  72,430 82,442 102,449 122,458 156,463 210,463 276,456 342,460 400,465 446,453 462,418 452,368 435,318
  431,250 439,160 454,60 462,-40!`;

/**
 * The leg starts and ends at a height of -40, above the square, so it runs off the upper edge
 * without a visible end.
 */
const nearFoot = shape(fromTheSide);
/**
 * The far foot is made smaller and comes first, so the near one is painted over it. Its toe tip at
 * 58,422 lands at about 18,262.
 */
const bothFeet = moved('translate(-18 0) scale(0.62)', nearFoot) + nearFoot;

const side =
  lines(
    5,
    '62,419 92,410 126,408 | 80,436 106,425 140,422 | 102,448 126,438 156,436 | 128,459 148,450 174,450',
  ) + lines(6, '352,318 358,342 378,350 396,336 | 412,220 410,270 416,314');

const left = 'translate(-96 26) scale(0.9)';
/**
 * SVG applies the rightmost transform first: the foot is placed on the left and then mirrored. An
 * x of 204 becomes 87.6 and then 424.4. In the other order it would be 181.2, on top of the left
 * foot.
 */
const right = `${mirror} ${left}`;
const pair = (shapes: string) => moved(left, shapes) + moved(right, shapes);
/**
 * Continues the foot below the square. In a pair, its lower end at 545 comes to 516.5, still past
 * the edge, while the foot alone would stop at 486.8.
 */
const leg = shape('204,510! 326,510! 328,545! 202,545!');

export const feet = {
  foot: picture({
    body: pair(fromAbove + leg),
    cuts: pair(top),
    place: moved(left, shape('140,20! 370,20! 370,440! 264,432 140,450!')),
  }),
  'foot-top': picture({
    body: fromAbove,
    cuts: top,
    place: shape(`150,200! 200,184 250,150 300,138 360,138! 360,396! 264,380 170,404!`),
  }),
  toes: picture({
    body: fromAbove,
    cuts: top,
    view: 'translate(-168 -30) scale(1.64)',
    place: shape(`${toeRoots}! 370,20! 140,20! 140,200!`),
  }),
  sole: picture({
    body: fromBelow,
    view: mirror,
    cuts:
      lines(5, '287,84 288,132 | 253,92 255,138 | 222,116 226,154 | 193,146 199,178') +
      lines(5, '164,190 200,178 250,146 300,134 344,132') +
      lines(
        5,
        '336,232 300,244 272,226! 240,244 196,250 | 300,270 274,320 282,372 | 216,410 258,390 302,408',
      ),
    place: shape('140,198! 200,178 250,146 300,134 370,132! 370,512! 140,512!'),
  }),
  heel: picture({
    body: bothFeet,
    cuts: side,
    place: shape('480,350! 420,360 366,392 338,436 332,480! 480,480!'),
  }),
  ankle: picture({
    body: bothFeet,
    cuts: side,
    place: shape('296,232! 374,240 450,232! 470,360! 400,378 326,362 262,304! 298,262'),
  }),
};
