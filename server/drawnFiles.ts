/*
 * Builds small PDF and PNG files byte by byte, without a drawing library. `drawPdf` collects its
 * objects first, then writes them one after another and notes where each starts, as the table at
 * the end needs those places. `drawPng` fills rows of pixels and wraps them in chunks with
 * `pngChunk`.
 */
import { crc32, deflateSync } from 'node:zlib';

/** The files of the sample data are generated: PDF pages from text, pictures from a function. */

const pageWidth = 595;
const pageHeight = 842;
const margin = 64;
const lineHeight = 20;

/** A PDF with plain text, from the lines of each page. */
export function drawPdf(pages: string[][]): Uint8Array {
  // Objects 1 to 3 are the catalog, the page tree and the font; each page then takes two, itself
  // and its content. Two pages get the ids 4 and 6, their contents 5 and 7.
  const pageIds = pages.map((_, index) => 4 + index * 2);
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pageIds.map((id) => `${id} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
    ...pages.flatMap((lines, index) => {
      const shown = lines.map((line) => `(${line.replace(/[\\()]/g, '\\$&')}) Tj T*`).join('\n');
      const start = `BT /F1 12 Tf ${lineHeight} TL ${margin} ${pageHeight - margin} Td`;
      const drawing = `${start}\n${shown}\nET`;
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${pageWidth} ${pageHeight}] ` +
          `/Resources << /Font << /F1 3 0 R >> >> /Contents ${5 + index * 2} 0 R >>`,
        `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
      ];
    }),
  ];

  let file = '%PDF-1.4\n';
  // Offsets count characters, which equal bytes because the file is written as latin1.
  const places = objects.map((object, index) => {
    const place = file.length;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
    // An entry must be exactly 20 bytes, hence the padding and the space before the line break.
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${places.join('')}`;
  const trailer = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`;
  return Buffer.from(file + table + trailer, 'latin1');
}

type Colour = [red: number, green: number, blue: number];

/** A PNG whose pixels get their colours from a function of their position, 0 to 1 across and down. */
export function drawPng(
  width: number,
  height: number,
  colourAt: (x: number, y: number) => Colour,
): Uint8Array {
  // The extra byte before each row is its filter type; it stays 0, for none.
  const rows = Buffer.alloc(height * (1 + width * 3));
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      rows.set(colourAt(x / width, y / height), y * (1 + width * 3) + 1 + x * 3);
    }
  }
  const head = Buffer.alloc(13);
  head.writeUInt32BE(width, 0);
  head.writeUInt32BE(height, 4);
  // 8 bits per channel; red, green and blue.
  head.set([8, 2], 8);
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    pngChunk('IHDR', head),
    pngChunk('IDAT', deflateSync(rows)),
    pngChunk('IEND', Buffer.alloc(0)),
  ]);
}

function pngChunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  const check = Buffer.alloc(4);
  // The checksum covers type and data, but the length above counts the data alone.
  check.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, check]);
}
