/*
 * Draws a medicine as a small icon in its chosen colour, from its own drawing of the form or else
 * a general pill.
 */
import { Pill } from 'lucide-react';
import type { ReactNode } from 'react';
import { categoryColors } from '#/ui/theme/tokenReferences.ts';
import type { MedicineForm } from './records.ts';

/**
 * The remainder makes a too large index start over: with 8 colours, 10 gives the colour at 2.
 */
export const pillColor = (index: number) => categoryColors.at(index % categoryColors.length);

export interface PillIconProps {
  form: MedicineForm;
  color: number;
  size?: keyof typeof sizes;
}

const sizes = { sm: 16, md: 20, lg: 28 };

/** A medicine's form as an icon, in its own colour. */
export function PillIcon({ form, color, size = 'md' }: PillIconProps) {
  // `flex: 'none'` keeps the icon from being squeezed in a narrow row. The colour reaches the
  // shapes as `currentColor`.
  const style = { color: pillColor(color), flex: 'none' };
  const drawing = drawings[form];
  // Reached by the form 'other', which has no drawing.
  if (!drawing) return <Pill size={sizes[size]} strokeWidth={1.75} style={style} aria-hidden />;
  return (
    <svg
      viewBox="0 0 24 24"
      width={sizes[size]}
      height={sizes[size]}
      style={style}
      fill="currentColor"
      fillOpacity={0.3}
      stroke="currentColor"
      strokeWidth={1.75}
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      {drawing}
    </svg>
  );
}

/**
 * Coordinates are in the 24 by 24 box of the svg above. Shapes inherit its fill, stroke and 0.3
 * opacity, and override them only to differ: one half of the capsule is fully opaque, and the
 * softgel's highlight is a line without fill.
 */
const drawings: Partial<Record<MedicineForm, ReactNode>> = {
  tablet: (
    <>
      <circle cx={12} cy={12} r={8.5} />
      <path d="M8 16 16 8" />
    </>
  ),
  capsule: (
    <g transform="rotate(-45 12 12)">
      <rect x={2.5} y={7.5} width={19} height={9} rx={4.5} />
      <path d="M12 7.5H7a4.5 4.5 0 0 0 0 9h5z" fillOpacity={1} stroke="none" />
    </g>
  ),
  softgel: (
    <g transform="rotate(-45 12 12)">
      <ellipse cx={12} cy={12} rx={9.5} ry={5.5} />
      <path d="M6.5 11Q8.5 9 12 9" fill="none" />
    </g>
  ),
  drops: <path d="M12 2.5C10 6 5 10.5 5 15a7 7 0 0 0 14 0c0-4.5-5-9-7-12.5z" />,
};
