import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Plugin } from 'vite';
import { iconCatalogue } from '../src/ui/iconPicker/iconCatalogue.ts';
import { eagerIconNames } from '../src/ui/icons/eagerIconNames.ts';

const drawingsId = 'virtual:icon-drawings';
const namesId = 'virtual:icon-names';
const sheetId = 'virtual:icon-sheet/icons-';

/** Small enough to load quickly, large enough that a page of search results needs only a few sheets. */
const sheetSize = 8000;

/**
 * Splits the installed icon set and emoji artwork into what the client needs: the drawings bundled
 * with it, and sheets of neighbouring drawings that are fetched when one of them is shown.
 */
export function icons(): Plugin {
  let artwork: Promise<Artwork> | undefined;
  return {
    name: 'ostrel-icons',
    resolveId: {
      filter: { id: /^virtual:icon-/ },
      handler: (id) => `\0${id}`,
    },
    load: {
      filter: { id: /^\0virtual:icon-/ },
      handler: async (id) => {
        artwork ??= readArtwork();
        return moduleText(id.slice(1), await artwork);
      },
    },
  };
}

function moduleText(id: string, { names, eager, sheets }: Artwork): string {
  const toObject = (drawings: Drawing[] = []) => JSON.stringify(Object.fromEntries(drawings));
  if (id === namesId) return `export const allIconNames = ${JSON.stringify(names)};`;
  if (id !== drawingsId) {
    return `export const drawings = ${toObject(sheets[Number(id.slice(sheetId.length))])};`;
  }
  const table = sheets.map(
    ([first], index) => `[${JSON.stringify(first?.[0])}, () => import('${sheetId}${index}')]`,
  );
  return `
    export const eagerDrawings = ${toObject(eager)};
    export const drawingSheets = [${table}];`;
}

interface Artwork {
  /** All names of the icon set. */
  names: string[];
  eager: Drawing[];
  sheets: Drawing[][];
}

/** An icon reference with the inner markup of its SVG. */
type Drawing = readonly [ref: string, markup: string];

async function readArtwork(): Promise<Artwork> {
  const iconSet = await readIconSet();
  const emoji = readEmoji();
  const drawings = new Map([...iconSet, ...emoji]);
  const offered = iconCatalogue.map(({ ref }) => ref);
  const eagerRefs = new Set(eagerIconNames.map((name) => `icon:${name}`));
  for (const ref of [...offered, ...eagerRefs]) {
    if (!drawings.has(ref)) throw new Error(`The installed artwork has no drawing for ${ref}.`);
  }
  const wanted = [...drawings].filter(([ref]) => ref.startsWith('icon:') || offered.includes(ref));
  return {
    names: iconSet.map(([ref]) => ref.slice('icon:'.length)),
    eager: wanted.filter(([ref]) => eagerRefs.has(ref)),
    sheets: cutIntoSheets(wanted.filter(([ref]) => !eagerRefs.has(ref))),
  };
}

/** Sheets of drawings, sorted by reference, so that the first reference of each is enough to find one. */
function cutIntoSheets(drawings: Drawing[]): Drawing[][] {
  const sheets: Drawing[][] = [];
  let free = 0;
  for (const drawing of drawings.sort(([a], [b]) => (a < b ? -1 : 1))) {
    if (free <= 0) {
      sheets.push([]);
      free = sheetSize;
    }
    sheets.at(-1)?.push(drawing);
    free -= drawing[1].length;
  }
  return sheets;
}

/** Every icon of the set in its published order, old names included. */
async function readIconSet(): Promise<Drawing[]> {
  const { default: loaders } = await import('lucide-react/dynamicIconImports.mjs');
  return Promise.all(
    Object.entries(loaders).map(async ([name, load]) => {
      const { __iconNode: shapes } = await load();
      return [`icon:${name}`, shapes.map(shapeMarkup).join('')] as const;
    }),
  );
}

function shapeMarkup([element, { key: _key, ...attributes }]: [string, Record<string, string>]) {
  const written = Object.entries(attributes).map(([name, value]) => ` ${name}="${value}"`);
  return `<${element}${written.join('')}/>`;
}

function readEmoji(): Drawing[] {
  const read = (file: string) => {
    const path = `@iconify-json/fluent-emoji-high-contrast/${file}`;
    return JSON.parse(readFileSync(createRequire(import.meta.url).resolve(path), 'utf8'));
  };
  const names: Record<string, string> = read('chars.json');
  const { icons: artwork }: { icons: Record<string, { body: string }> } = read('icons.json');
  return Object.entries(names).flatMap(([code, name]) => {
    const body = artwork[name]?.body;
    return body ? [[`emoji:${code}`, body] as const] : [];
  });
}
