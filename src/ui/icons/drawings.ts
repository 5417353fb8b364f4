import { drawingSheets, eagerDrawings } from 'virtual:icon-drawings';

/** Every drawing at hand, by icon reference; it grows as icons are shown. */
const loadedDrawings = new Map(Object.entries(eagerDrawings));

/** The inner markup of an icon's SVG (24 by 24, stroked), if it is at hand. */
export const findLoadedIcon = (name: string) => loadedDrawings.get(`icon:${name}`);

/** The inner markup of an emoji's SVG (32 by 32, filled), if it is at hand. */
export const findLoadedEmoji = (code: string) => loadedDrawings.get(`emoji:${code}`);

/** Fetches an icon's drawing unless it is at hand; undefined for a name that the set does not have. */
export const loadIconComponent = (name: string) => loadDrawing(`icon:${name}`);

/** The same for an emoji; undefined for one that the icon picker does not offer. */
export const loadEmoji = (code: string) => loadDrawing(`emoji:${code}`);

async function loadDrawing(ref: string): Promise<string | undefined> {
  if (!loadedDrawings.has(ref)) {
    const [, load] = drawingSheets.findLast(([firstRef]) => firstRef <= ref) ?? [];
    const sheet = await load?.();
    for (const [key, drawing] of Object.entries(sheet?.drawings ?? {})) {
      loadedDrawings.set(key, drawing);
    }
  }
  return loadedDrawings.get(ref);
}
