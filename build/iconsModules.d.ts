/** Made by icons.ts from the installed artwork; a drawing is the inner markup of its SVG. */
declare module 'virtual:icon-drawings' {
  type Drawings = Record<string, string>;

  /** By icon reference: "icon:folder". */
  export const eagerDrawings: Drawings;
  /** All others, in the order of their references, each sheet with its first one. */
  export const drawingSheets: [firstRef: string, load: () => Promise<{ drawings: Drawings }>][];
}

declare module 'virtual:icon-names' {
  /** Every name of the icon set in its published order, old names included. */
  export const allIconNames: string[];
}

declare module 'lucide-react/dynamicIconImports.mjs' {
  type Shape = [element: string, attributes: Record<string, string>];

  const icons: Record<string, () => Promise<{ __iconNode: Shape[] }>>;
  export default icons;
}
