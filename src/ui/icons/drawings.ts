import { drawingSheets, eagerDrawings } from 'virtual:icon-drawings';

/** All loaded drawings by icon reference; more are added as icons are shown. */
const loadedDrawings = new Map(Object.entries(eagerDrawings));

/** The inner markup of an icon's SVG (24 by 24, stroked), if it has been loaded. */
export const findLoadedIcon = (name: string) => loadedDrawings.get(`icon:${name}`);

/** The inner markup of an emoji's SVG (32 by 32, filled), if it has been loaded. */
export const findLoadedEmoji = (code: string) => loadedDrawings.get(`emoji:${code}`);

/** Loads an icon's drawing if necessary; undefined for a name that is not in the set. */
export const loadIconComponent = (name: string) => loadDrawing(`icon:${name}`);

/** The same for an emoji; undefined for one that is not in the icon picker. */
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
