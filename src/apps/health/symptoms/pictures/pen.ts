/**
 * Helpers to draw the body pictures. A curve is written as the points that it passes through in the 512
 * square, "x,y x,y …"; a point followed by "!" is a corner.
 */

export interface Artwork {
  body: string;
  /** It may extend beyond the body, where it is cut off. */
  place: string;
  /** Cut out of both: the lines of a face, a crease, a nail. */
  cuts: string;
  /** Moves a part of a larger figure into the square. */
  view?: string;
}

const square = 'maskUnits="userSpaceOnUse" x="0" y="0" width="512" height="512"';

export function picture({ body, place, cuts, view = 'scale(1)' }: Artwork): string {
  return `<svg class="pic" viewBox="0 0 512 512" aria-hidden="true">
    <defs>
      <mask id="k-__ID__" ${square}>
        <rect width="512" height="512" fill="#fff"/>
        <g fill="#000" stroke="#000" stroke-width="4" stroke-linecap="round" stroke-linejoin="round">${cuts}</g>
      </mask>
      <mask id="b-__ID__" ${square}><g fill="#fff" stroke="#fff">${body}</g></mask>
    </defs>
    <g transform="${view}"><g mask="url(#k-__ID__)">
      <g fill="var(--pic-body)">${body}</g>
      <g fill="var(--pic-fill)" mask="url(#b-__ID__)">${place}</g>
    </g></g>
  </svg>`;
}

export const shape = (points: string) => `<path d="${curve(pointsOf(points), true)}"/>`;

/** A symmetric shape, given as its right half from the middle of its top to the middle of its bottom. */
export function symmetric(half: string): string {
  const right = pointsOf(half);
  const left = right.slice(1, -1).map((point) => ({ ...point, x: 512 - point.x }));
  return `<path d="${curve([...right, ...left.reverse()], true)}"/>`;
}

/** Open curves, separated by "|". */
export function lines(width: number, curves: string): string {
  const path = curves.split('|').map((points) => curve(pointsOf(points), false));
  return `<path fill="none" stroke-width="${width}" d="${path.join('')}"/>`;
}

export const outlines = (width: number, shapes: string) =>
  `<g fill="none" stroke-width="${width}">${shapes}</g>`;

export const moved = (transform: string, shapes: string) =>
  `<g transform="${transform}">${shapes}</g>`;

export const mirror = 'translate(512 0) scale(-1 1)';

export const bothSides = (shapes: string) => shapes + moved(mirror, shapes);

/** Scales around the middle of the square, with the height `top` at its upper edge. */
export const zoom = (top: number, scale: number, wider = scale) =>
  `translate(256 0) scale(${wider} ${scale}) translate(-256 ${-top})`;

/** A nail at the tip of a finger or toe that leans by `angle` degrees. */
export function nail(x: number, y: number, width: number, length: number, angle: number): string {
  const size = `translate(${x} ${y}) rotate(${angle})`;
  const [side, end] = [width / 2, length / 2];
  const half = [
    [0, -end],
    [side * 0.8, -end * 0.75],
    [side, 0],
    [side * 0.75, end * 0.8],
  ];
  const whole = [...half, ...half.map(([x = 0, y = 0]) => [-x, -y])];
  return moved(size, shape(whole.join(' ')));
}

interface Point {
  x: number;
  y: number;
  isCorner: boolean;
}

function pointsOf(text: string): Point[] {
  return [...text.matchAll(/(-?[\d.]+),(-?[\d.]+)(!?)/g)].map(([, x, y, corner]) => ({
    x: Number(x),
    y: Number(y),
    isCorner: Boolean(corner),
  }));
}

/** At each point the curve runs parallel to the line between its neighbours. */
function curve(points: Point[], isClosed: boolean): string {
  const at = (index: number) => (isClosed ? points.at(index % points.length) : points[index]);
  const handle = (point: Point, before: Point | undefined, towards: Point) => {
    if (point.isCorner || !before) return `${point.x},${point.y}`;
    const reach = Math.hypot(towards.x - point.x, towards.y - point.y) / 3;
    const share = reach / Math.hypot(towards.x - before.x, towards.y - before.y);
    const x = point.x + (towards.x - before.x) * share;
    const y = point.y + (towards.y - before.y) * share;
    return `${x.toFixed(1)},${y.toFixed(1)}`;
  };
  const stretches = points.map((from, index) => {
    const to = at(index + 1);
    const start = index === 0 ? `M${from.x},${from.y}` : '';
    if (!to) return start;
    return `${start}C${handle(from, at(index - 1), to)} ${handle(to, at(index + 2), from)} ${to.x},${to.y}`;
  });
  return stretches.join('') + (isClosed ? 'Z' : '');
}
