import type { Routes } from '../family.ts';
import { seededRandom } from '../sampling.ts';
import { workAt } from './catalogue.ts';
import { type Work, works } from './works.ts';

/** Without a sign-in, like a provider's covers: an image element sends no token. */
export const coverRoutes: Routes = (api) => {
  api.get('/covers/:id', (c) =>
    c.body(drawCover(workAt({ external_id: c.req.param('id') })), 200, {
      'Content-Type': 'image/svg+xml',
      'Cache-Control': 'public, max-age=86400',
    }),
  );
};

/** A sky, a sun and three ridges, always the same for the same title. */
function drawCover({ id, name }: Work): string {
  const { between } = seededRandom(id);
  // By the golden angle, so that neighbours never look alike.
  const hue = (works.findIndex((work) => work.id === id) * 137.5 + 140) % 360;
  const color = (turn: number, saturation: number, light: number) =>
    `hsl(${(hue + turn) % 360} ${saturation}% ${light}%)`;
  const ridges = [0, 1, 2].map((row) => {
    const y = () => 160 + row * 24 + between(-22, 22);
    return `<path d="M0 ${y()}C60 ${y()} 120 ${y()} 200 ${y()}V300H0Z" fill="${color(0, 40, 34 - row * 10)}"/>`;
  });
  const lines = name.toUpperCase().match(/\S.{0,16}(?=\s|$)/g) ?? [];
  const words = lines.map(
    (line, index) => `<text x="100" y="${282 - (lines.length - 1 - index) * 19}">${line}</text>`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 300" width="400" height="600">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${color(0, 50, 36)}"/><stop offset=".65" stop-color="${color(60, 70, 74)}"/></linearGradient>
<rect width="200" height="300" fill="url(#sky)"/>
<circle cx="${between(45, 155)}" cy="${between(100, 140)}" r="${between(16, 36)}" fill="${color(80, 90, 90)}"/>
${ridges.join('')}
<g fill="#fff" font-family="Georgia, serif" font-size="14" letter-spacing="1" text-anchor="middle">${words.join('')}</g>
</svg>`;
}
