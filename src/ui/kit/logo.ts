/**
 * The product's logo on a 256 × 256 canvas: the body with its stepped notch and inner opening (filled
 * by the even-odd rule), and the small shape in the notch, drawn at 45 % opacity.
 */
export const logoBody =
  'M72 24H124a16 16 0 0 1 16 16V68a16 16 0 0 0 16 16H156a16 16 0 0 1 16 16V100a16 16 0 0 0 16 16H216a16 16 0 0 1 16 16V184a48 48 0 0 1-48 48H72a48 48 0 0 1-48-48V72a48 48 0 0 1 48-48ZM94 118a22 22 0 0 0-22 22V162a22 22 0 0 0 22 22H116a22 22 0 0 0 22-22V140a22 22 0 0 0-22-22Z';
export const logoPiece =
  'M188 24a44 44 0 0 1 44 44 18 18 0 0 1-18 18H188a18 18 0 0 1-18-18V42a18 18 0 0 1 18-18Z';
export const logoPieceOpacity = 0.45;
