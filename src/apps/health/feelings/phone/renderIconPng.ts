/*
 * Turns an icon reference into a white PNG in three steps: find the drawing as a blob, let an
 * image element decode it, and repaint it on a canvas. A reference that leads to no drawing gives
 * null, while a failed request or decode rejects, so callers must handle both.
 */
import { getCustomIconUrl } from '#/api/iam.ts';
import { loadEmoji, loadIconComponent } from '#/ui/icons/drawings.ts';
import { parseIconReference } from '#/ui/icons/iconReference.ts';
import type { IconResolver } from '#/ui/icons/iconResolver.ts';

/**
 * The edge in pixels of both the generated SVG and the canvas, so built-in icons and emoji are
 * drawn without rescaling.
 */
const size = 96;

type CustomIcons = readonly { id: string; storage_key: string }[];

/** An icon as a white silhouette without a background, as the data URL of a PNG; the phone tints it. */
export async function renderIconPng(
  icon: string,
  resolver: IconResolver,
  customIcons: CustomIcons,
): Promise<string | null> {
  const picture = await pictureOf(icon, resolver, customIcons);
  if (!picture) return null;
  // Only an image loads this address, so no script in the picture can run.
  const address = URL.createObjectURL(picture);
  // The address must live until decoding is done, and is released even if that fails. The drawing
  // on the canvas is synchronous, so it is finished by then.
  try {
    const image = new Image();
    image.src = address;
    await image.decode();
    return silhouetteOf(image);
  } finally {
    URL.revokeObjectURL(address);
  }
}

/**
 * Custom icons are fetched as stored files, and an unknown id or an unsuccessful answer gives
 * null. For the other kinds the resolver is asked first, and the drawing is loaded if it has none.
 */
async function pictureOf(icon: string, resolver: IconResolver, customIcons: CustomIcons) {
  const reference = parseIconReference(icon);
  if (!reference) return null;
  if (reference.kind === 'custom') {
    const custom = customIcons.find(({ id }) => id === reference.id);
    const answer = custom && (await fetch(getCustomIconUrl(custom.storage_key)));
    return answer?.ok ? answer.blob() : null;
  }
  if (reference.kind === 'emoji') {
    const { code } = reference;
    return svgOf(resolver.resolveEmoji(code) ?? (await loadEmoji(code)), 'viewBox="0 0 32 32"');
  }
  return svgOf(
    resolver.resolveIcon(reference.name) ?? (await loadIconComponent(reference.name)),
    'viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.75" stroke-linecap="round" stroke-linejoin="round"',
  );
}

/**
 * The `color` attribute is what `currentColor` resolves to, so stroked icons come out white. The
 * namespace is needed because the SVG is loaded as an image of its own.
 */
function svgOf(drawing: string | undefined, attributes: string): Blob | null {
  if (!drawing) return null;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" color="white" ${attributes}>${drawing}</svg>`;
  return new Blob([svg], { type: 'image/svg+xml' });
}

function silhouetteOf(image: HTMLImageElement): string | null {
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
  const context = canvas.getContext('2d');
  if (!context) return null;
  // Fits the picture inside the square and centres it. One of 48 by 24 gets the scale min(2, 4) =
  // 2, becomes 96 by 48 and is drawn at (0, 24).
  const scale = Math.min(size / image.width, size / image.height);
  const width = image.width * scale;
  const height = image.height * scale;
  context.drawImage(image, (size - width) / 2, (size - height) / 2, width, height);
  // From here on, paint lands only where the picture already is, and takes over its opacity. Set
  // before the picture is drawn, it would leave the canvas empty.
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = 'white';
  context.fillRect(0, 0, size, size);
  return canvas.toDataURL('image/png');
}
