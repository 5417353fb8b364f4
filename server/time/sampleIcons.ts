/*
 * Draws small square icons without an image library: it tests each pixel against a shape, packs
 * the rows as the PNG format wants them and returns base 64.
 */
import { crc32, deflateSync } from 'node:zlib';

const size = 48;

/**
 * Coordinates are measured from the centre of the icon. A function returns true where the symbol
 * is.
 */
const marks = {
  ring: (x: number, y: number) => Math.abs(Math.hypot(x, y) - 11) < 3,
  diamond: (x: number, y: number) => Math.abs(x) + Math.abs(y) < 14,
  lines: (x: number, y: number) => Math.abs(x) < 12 && Math.abs(y) < 11 && (y + 11) % 9 < 4,
};
export type IconMark = keyof typeof marks;

/** A white symbol on a background colour such as "3b6ea5", as a PNG in base 64. */
export function drawIcon(color: string, mark: IconMark): string {
  const ground = Buffer.from(color, 'hex');
  // A row has one byte for its filter and three for each pixel, 145 in all. Everything starts out
  // white, so only the background has to be painted.
  const rows = Buffer.alloc(size * (size * 3 + 1), 255);
  for (let y = 0; y < size; y += 1) {
    const row = y * (size * 3 + 1);
    rows[row] = 0;
    for (let x = 0; x < size; x += 1) {
      // The 48 columns run from 0 to 47, so 23.5 is their middle.
      if (!marks[mark](x - 23.5, y - 23.5)) rows.set(ground, row + 1 + x * 3);
    }
  }
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', Buffer.from([0, 0, 0, size, 0, 0, 0, size, 8, 2, 0, 0, 0])),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]).toString('base64');
}

function chunk(type: string, data: Buffer): Buffer {
  const whole = Buffer.concat([Buffer.alloc(4), Buffer.from(type), data, Buffer.alloc(4)]);
  whole.writeUInt32BE(data.length);
  // The checksum covers type and data, but neither the length before them nor its own four bytes.
  whole.writeUInt32BE(crc32(whole.subarray(4, -4)), whole.length - 4);
  return whole;
}
