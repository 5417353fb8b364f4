/*
 * Stores two PDFs, a picture and a text file for one user, with contents made in code instead of
 * read from disk. Each goes through the inner function add, which dates it back from now. The
 * sample chats look for some of these files by name and repeat facts from them, so names and
 * amounts have to change together.
 */
import { drawPdf, drawPng } from '../drawnFiles.ts';
import type { Services } from '../family.ts';
import { addChatFile, type NewFile } from './files.ts';

export function writeSampleFiles(services: Services, userId: string): void {
  const daysAgo = (days: number) =>
    new Date(services.now().getTime() - days * 86_400_000).toISOString();
  const add = (days: number, file: NewFile, bytes: Uint8Array) => {
    // Spread before the file, so a file that brings its own dates would keep them.
    const dates = { created_at: daysAgo(days), updated_at: daysAgo(days) };
    addChatFile(services, userId, { ...dates, ...file }, bytes);
  };
  const addPdf = (days: number, name: string, pages: string[][]) => {
    // Text and drawing come from the same lines, so what a script reads matches what the page
    // shows.
    const page_texts = pages.map((lines) => lines.join('\n'));
    const pdf = {
      name,
      kind: 'pdf',
      content_type: 'application/pdf',
      pages: pages.length,
    } as const;
    add(days, { ...pdf, page_texts }, drawPdf(pages));
  };

  addPdf(20, 'Bicycle manual.pdf', bicycleManual);
  addPdf(6, 'Rental agreement.pdf', rentalAgreement);
  const picture = {
    name: 'Harbour at dusk.png',
    kind: 'image',
    content_type: 'image/png',
    path: '/workspace/uploads/harbour-at-dusk.png',
    width: 480,
    height: 320,
    note: 'The view from the balcony',
  } as const;
  // Drawn at the size that is stored with it. 480 by 320 is also the ratio that the sun's shape
  // relies on.
  add(6, picture, drawPng(picture.width, picture.height, harbourAtDusk));
  const list = { name: 'Moving list.md', kind: 'text', content_type: 'text/markdown' } as const;
  const bytes = new TextEncoder().encode(movingList);
  add(2, { ...list, origin: 'made', page_texts: [movingList] }, bytes);
}

const bicycleParts = ['Frame', 'Saddle', 'Handlebar', 'Brakes', 'Gears', 'Wheels', 'Lights'];
/**
 * Index 9 gives “10. Handlebar” with 5 + 1 = 6 Nm.
 */
const bicycleManual = Array.from({ length: 42 }, (_, index) => [
  `${index + 1}. ${bicycleParts[index % bicycleParts.length]}`,
  '',
  'Check the bolts before the first ride and again after 100 km.',
  'Clean with a soft cloth and warm water. Never use a pressure washer.',
  `Torque: ${5 + (index % 4)} Nm`,
]);

/**
 * The flat's chat quotes these terms: two months of 890.00 make its deposit of 1,780.00.
 */
const rentalAgreement = [
  [
    'RENTAL AGREEMENT',
    '',
    'Flat 3, Quay Street 12',
    'Two rooms, kitchen, bathroom, balcony; 58 square metres',
    '',
    '1. The tenancy begins on 1 May and has no fixed end.',
    '2. The rent is 890.00 a month, paid by the third working day.',
    '3. Heating and water are paid for in advance with 120.00 a month.',
  ],
  [
    '4. The deposit is two months of rent. It may be paid in three parts.',
    '5. Bicycles stand in the yard, not in the stairwell.',
    '6. Either side gives notice of three months, in writing.',
  ],
];

const movingList = `# Moving list

- Give notice for the old flat
- Ask Sam for the van
- 20 boxes, tape, a marker
- Register the new address
- Read the electricity meter on the last day
`;

/** A low sun over water, reflected by the waves. */
function harbourAtDusk(x: number, y: number): [number, number, number] {
  const horizon = 0.62;
  // The factor 1.5 is width over height and keeps the sun round. Its lower edge, at 0.57, stays
  // above the horizon.
  const sun = Math.hypot((x - 0.68) * 1.5, y - 0.5) < 0.07;
  if (sun) return [255, 236, 190];
  if (y < horizon) return [90 + 160 * y, 80 + 110 * y, 150 - 40 * y];
  const wave = Math.sin(y * 260) * Math.cos(x * 9 + y * 40);
  // The glow fades to nothing about 0.14 to either side of the sun; troughs get 0.3 of it.
  const glow = Math.max(0, 1 - Math.abs(x - 0.68) * 7) * (wave > 0 ? 1 : 0.3);
  return [40 + 190 * glow, 52 + 120 * glow, 96 + 40 * glow];
}
