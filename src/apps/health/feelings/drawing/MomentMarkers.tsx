/*
 * Renders SVG groups for a chart that supplies the time scale `x` and the lower edge `bottom`, and
 * keeps no state of its own.
 */
import { memo } from 'react';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { feelingColour } from '../../feelingColour.ts';
import type { FeelingMoment } from '../records.ts';
import styles from './chart.module.css';

interface MomentMarkersProps {
  moments: readonly FeelingMoment[];
  /**
   * The memo compares props by identity, so this function and the `moments` array have to stay the
   * same objects between renders for it to have an effect.
   */
  x: (at: number) => number;
  bottom: number;
}

/** Each moment's icon over a dotted line. Memoized, so that a moving pen doesn't re-render it. */
export const MomentMarkers = memo(function MomentMarkers({
  moments,
  x,
  bottom,
}: MomentMarkersProps) {
  return moments.map(({ uuid, at, arrived, feeling }) => {
    // The icon's box is 18 wide and starts 9 before this, which centres it on the line.
    const place = x(Date.parse(at));
    return (
      <g
        key={uuid}
        style={{ color: feelingColour(feeling.colour) }}
        opacity={arrived === 'later' ? 0.5 : 1}
        pointerEvents="none"
      >
        <line
          x1={place}
          x2={place}
          y1={28}
          y2={bottom}
          stroke="currentColor"
          strokeDasharray="1 4"
          opacity={0.25}
        />
        <foreignObject x={place - 9} y={4} width={18} height={20}>
          <div className={styles.marker}>
            <AppIcon icon={feeling.icon} />
          </div>
        </foreignObject>
      </g>
    );
  });
});
