/** Loaded on first use: most runs of the server never handle a photo. */
const loadSharp = async () => (await import('sharp')).default;

const drawnFormats = ['jpeg', 'png', 'webp'];

/** The size of the upright photo. Undefined for formats that can't be decoded here, such as HEIC. */
export async function measurePhoto(photo: Uint8Array) {
  const sharp = await loadSharp();
  try {
    const { format, autoOrient } = await sharp(photo).metadata();
    return drawnFormats.includes(format) ? autoOrient : undefined;
  } catch {
    return undefined;
  }
}

/** An upright JPEG whose longer side has at most so many pixels. */
export async function shrinkPhoto(photo: Uint8Array, longerSide: number) {
  const sharp = await loadSharp();
  const small = sharp(photo)
    .rotate()
    .resize(longerSide, longerSide, { fit: 'inside', withoutEnlargement: true });
  return new Uint8Array(await small.flatten({ background: '#fff' }).jpeg().toBuffer());
}

interface Pixels {
  /** Red, green, blue and alpha of each pixel. */
  data: Uint8Array;
  width: number;
  height: number;
}

export async function jpegOfPixels({ data, width, height }: Pixels) {
  const sharp = await loadSharp();
  const picture = sharp(data, { raw: { width, height, channels: 4 } });
  return new Uint8Array(await picture.jpeg({ quality: 88 }).toBuffer());
}
