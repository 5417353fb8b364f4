import type { PDFiumDocument } from '@hyzyla/pdfium';
import { jpegOfPixels } from './photos.ts';

/** The text of each page. Undefined for a file that is locked, broken or no PDF at all. */
export const readPdfPages = (pdf: Uint8Array): Promise<string[] | undefined> =>
  withDocument(pdf, async (document) =>
    Array.from(document.pages(), (page) => page.getText().replaceAll('\r\n', '\n').trim()),
  ).catch(() => undefined);

/** One page, counted from 1, as a JPEG whose longer side has so many pixels. */
export const drawPdfPage = (pdf: Uint8Array, number: number, longerSide: number) =>
  withDocument(pdf, async (document) => {
    const page = document.getPage(number - 1);
    const { originalWidth, originalHeight } = page.getOriginalSize();
    const scale = longerSide / Math.max(originalWidth, originalHeight);
    return jpegOfPixels(await page.render({ scale, render: 'bitmap' }));
  });

/** Each use has a reader of its own: it never gives back the memory of a page that was only read. */
async function withDocument<T>(pdf: Uint8Array, use: (document: PDFiumDocument) => Promise<T>) {
  const { PDFiumLibrary } = await import('@hyzyla/pdfium');
  const reader = await PDFiumLibrary.init();
  let document: PDFiumDocument | undefined;
  try {
    document = await reader.loadDocument(pdf);
    return await use(document);
  } finally {
    document?.destroy();
    reader.destroy();
  }
}
