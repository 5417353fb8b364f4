import { type ColorValue, paletteColor } from '#/ui/icons/palette.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';

/** The colour of a feeling, a level or a moment, in both Feelings and Trends. */
export const feelingColour = (colour: ColorValue): string =>
  paletteColor(colour) ?? colorTokens.fgSubtle;
