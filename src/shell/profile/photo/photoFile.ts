/*
 * Turns a loaded picture and its crop into a file for the profile photo. `cropAvatar` draws the
 * part inside the frame onto a square canvas of 512 pixels and encodes it, trying further formats
 * if the first isn't available or the result is too large. `avatarFile` then wraps the resulting
 * blob with a name.
 */
import { hopeless } from '#/api/ApiError.ts';
import { largestProfilePhoto } from '#/api/iamRecords.ts';
import { type Crop, type Size, sourceSquare } from './crop.ts';

const side = 512;
const quality = 0.9;

/** Crops the picture to the square around the circle, in the smallest format that the browser supports. */
export async function cropAvatar(picture: HTMLImageElement, crop: Crop): Promise<Blob> {
  const canvas = document.createElement('canvas');
  canvas.width = side;
  canvas.height = side;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser cannot crop images');
  const source = sourceSquare(crop, sizeOf(picture));
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, source.left, source.top, source.side, source.side, 0, 0, side, side);

  // Gives null, rather than failing, if the canvas can't be encoded.
  const encode = (type: string) =>
    new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, type, quality));
  // Browsers that can't encode WebP return a PNG.
  const webp = await encode('image/webp');
  if (webp?.type === 'image/webp') return webp;
  // A PNG that came in place of the WebP is used as it is, which saves encoding it a second time.
  const png = webp?.type === 'image/png' ? webp : await encode('image/png');
  // JPEG comes last because it has no transparency: clear parts of the picture turn black.
  const photo = png && png.size <= largestProfilePhoto ? png : await encode('image/jpeg');
  if (!photo) throw new Error('This browser cannot save the cropped photo');
  if (photo.size > largestProfilePhoto) {
    const reason = 'This photo is still larger than 2 MB after cropping. Choose a smaller image.';
    throw new Error(reason, { cause: hopeless });
  }
  return photo;
}

/**
 * Uses the natural size, not the one in the layout, since `drawImage` takes its source square in
 * the picture's own pixels.
 */
export function sizeOf(picture: HTMLImageElement): Size {
  return { width: picture.naturalWidth, height: picture.naturalHeight };
}

/** Gives the photo a file name that matches its type. */
export function avatarFile(photo: Blob): File {
  const endings: Record<string, string> = {
    'image/webp': 'webp',
    'image/png': 'png',
    'image/jpeg': 'jpg',
  };
  return new File([photo], `avatar.${endings[photo.type] ?? 'img'}`, { type: photo.type });
}
