/*
 * Builds the logo's two SVG strings from one set of shapes, differing only in paint, and encodes
 * them for use as links or image sources.
 */
import { logoBody, logoPiece, logoPieceOpacity } from '#/ui/kit/logo.ts';

export const logoColorSvg = logoSvg('fill="#5a45e0"', 'fill="#557a2c"');
export const logoMonoSvg = logoSvg(
  'fill="#0F172A"',
  `fill="#0F172A" fill-opacity="${logoPieceOpacity}"`,
);

/** The image as a data URL. */
export function svgDataUrl(svg: string): string {
  // Encoding is required: a raw # in a fill color would start the URL's fragment and cut the image
  // short.
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
}

function logoSvg(bodyPaint: string, piecePaint: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 256 256"><path ${bodyPaint} fill-rule="evenodd" d="${logoBody}"/><path ${piecePaint} d="${logoPiece}"/></svg>`;
}
