/** Each is inside the centre square of a 420 by 200 picture, so that both crops show all of it. */
const shapes = {
  lamp: '<path d="M182 30h56l18 52h-92z"/><path d="M207 82h6v82h-6zM180 164h60v8h-60z" opacity=".6"/>',
  headphones:
    '<path d="M156 115a54 70 0 0 1 108 0" fill="none" stroke-width="10" opacity=".6"/><rect x="142" y="102" width="32" height="58" rx="14"/><rect x="246" y="102" width="32" height="58" rx="14"/>',
  jacket:
    '<path d="M188 42l-38 18-18 84 20 5 14-54v70h42V58zM232 42l38 18 18 84-20 5-14-54v70h-42V58z"/><path d="M188 42q22-30 44 0l-22 16z" opacity=".6"/>',
  bulb: '<circle cx="210" cy="82" r="46"/><rect x="191" y="130" width="38" height="36" rx="8" opacity=".6"/>',
  kettle:
    '<path d="M180 62h62l14 92h-88l6-58-22-34z"/><path d="M244 74h28v52h-22" fill="none" stroke-width="8" opacity=".6"/><path d="M164 158h96v8h-96zM198 48h26v10h-26z" opacity=".6"/>',
  sock: '<path d="M200 54h50v70q0 14-12 22l-48 24a22 22 0 0 1-22-38l32-20z"/><path d="M200 32h50v18h-50z" opacity=".6"/>',
  cable:
    '<circle cx="200" cy="92" r="46" fill="none" stroke-width="8"/><path d="M200 138h50" stroke-width="8"/><rect x="248" y="126" width="34" height="24" rx="6" opacity=".6"/>',
};

/**
 * The names come from the drawings themselves, so a product can't ask for a shape that has none,
 * and adding a drawing extends the type.
 */
export type Shape = keyof typeof shapes;

/** A product's picture as a data URL. */
export function drawProduct(shape: Shape, hue: number): string {
  // One hue gives a dark ink and a pale background: 200 draws hsl(200 32% 38%) on hsl(200 40%
  // 88%).
  const ink = `hsl(${hue} 32% 38%)`;
  // The stroke width of 0 is inherited, so filled paths get no outline. Parts drawn as lines, such
  // as the cable, set their own width.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="420" height="200" viewBox="0 0 420 200"><rect width="420" height="200" fill="hsl(${hue} 40% 88%)"/><g fill="${ink}" stroke="${ink}" stroke-width="0">${shapes[shape]}</g></svg>`;
  // Without the encoding, the percent signs in the colours would be read as the start of an
  // escape.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
