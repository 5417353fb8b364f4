/*
 * Draws steps as 24 hourly slots, either the clock hours of a day or the last 24 hours ending now.
 * The bars use positions directly; only the labels turn them back into clock hours.
 */
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import drawing from '../../Drawing.module.css';
import { Drawing } from '../../Drawing.tsx';
import { countText } from '../../figures.ts';
import { hourLabel, hourMarks, rollingHourToClock } from '../last24Hours.ts';
import type { StepHours } from './useStepsLast24Hours.ts';

export function StepsByHourChart({ expanded, ...rolled }: StepHours & { expanded?: boolean }) {
  const { hours, startHour } = rolled;
  const isLarge = useDeviceClass() !== 'mobile' && expanded;
  const [width, height] = isLarge ? [680, 240] : [340, 200];
  const baseline = height - 30;
  // The slots share the width between 30 at the left and 6 at the right.
  const slot = (width - 36) / 24;
  // At least 1, so a day without steps doesn't divide by zero.
  const most = Math.max(1, ...hours.map(({ steps }) => steps));
  return (
    <Drawing width={width} height={height} label={spokenLabel(rolled)}>
      <g fill={colorTokens.primary}>
        {hours
          .filter(({ steps }) => steps > 0)
          .map(({ hour, steps }) => {
            // The busiest hour stops 10 below the top edge. At height 200, half its steps give 80;
            // a few steps still get 2.
            const tall = Math.max(2, (steps / most) * (height - 40));
            // A fifth of the slot is left free on both sides of the bar.
            const x = 30 + (hour + 0.2) * slot;
            return (
              <rect key={hour} x={x} y={baseline - tall} width={0.6 * slot} height={tall} rx={2} />
            );
          })}
      </g>
      <path className={drawing.grid} d={`M30 ${baseline}H${width - 6}`} />
      {hourMarks(startHour).map(({ position, text }) => (
        <text
          key={position}
          x={30 + position * slot}
          y={height - 12}
          textAnchor={position === 24 ? 'end' : 'middle'}
        >
          {position === 24 && startHour !== undefined ? 'now' : text}
        </text>
      ))}
    </Drawing>
  );
}

function spokenLabel({ hours, startHour }: StepHours): string {
  const clock = (hour: number) => hourLabel(rollingHourToClock(hour, startHour));
  // Sorts a copy, so the hours are still read out in their own order; a tie goes to the earlier
  // position.
  const [busiest] = hours.toSorted(
    (one, other) => other.steps - one.steps || one.hour - other.hour,
  );
  return [
    'Steps by hour with a known time',
    startHour === undefined ? '' : ', last 24 hours',
    busiest ? `; busiest hour ${clock(busiest.hour)}, ${countText(busiest.steps)} steps` : '',
    '. ',
    hours.map(({ hour, steps }) => `${clock(hour)}: ${countText(steps)} steps`).join('; '),
  ].join('');
}
