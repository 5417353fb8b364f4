import type { PDFiumDocument } from '@hyzyla/pdfium';
import { jpegOfPixels } from './photos.ts';

/** The text of each page. Undefined if the file is locked, damaged or not a PDF. */
export const readPdfPages = (pdf: Uint8Array): Promise<string[] | undefined> =>
  withDocument(pdf, async (document) =>
    Array.from(document.pages(), (page) => page.getText().replaceAll('\r\n', '\n').trim()),
  ).catch(() => undefined);

/** A page (the first is 1) as a JPEG whose longer side has this many pixels. */
export const drawPdfPage = (pdf: Uint8Array, number: number, longerSide: number) =>
  withDocument(pdf, async (document) => {
    const page = document.getPage(number - 1);
    const { originalWidth, originalHeight } = page.getOriginalSize();
    const scale = longerSide / Math.max(originalWidth, originalHeight);
    return jpegOfPixels(await page.render({ scale, render: 'bitmap' }));
  });

/** Each use has its own library instance: an instance never frees the memory of pages it has read. */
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
