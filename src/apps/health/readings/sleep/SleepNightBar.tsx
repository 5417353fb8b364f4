/*
 * Draws one night as a horizontal bar whose full width is the time from falling asleep to getting
 * up. Stage spans are laid over a background, then the gaps between segments over those, so a gap
 * wins where they overlap. The same spans and gaps also make up the spoken label.
 */
import { useId } from 'react';
import { formatClockTime, formatMinutes } from '#/ui/dates/dates.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import { Drawing } from '../../Drawing.tsx';
import type { SleepNight } from '../../records.ts';
import { stretchText } from '../last24Hours.ts';
import { gapsBetween, type Stretch, sleepStageColors, stretchesOf } from './nights.ts';

export interface SleepNightBarProps {
  night: SleepNight;
  zone: string | undefined;
  /**
   * Selects a drawing 560 units wide instead of 300.
   */
  wide?: boolean;
}

/** A night from falling asleep to getting up, in the colours of its stages. */
export function SleepNightBar({ night, zone, wide = false }: SleepNightBarProps) {
  // Clip path ids are shared by the whole document, so each bar needs its own.
  const rounded = useId();
  const width = wide ? 560 : 300;
  const start = Date.parse(night.started_at);
  // At least one millisecond, which prevents a division by zero for a night without length.
  const length = Math.max(1, Date.parse(night.ended_at) - start);
  // Instants outside the night are held at its edges. In a wide bar from 23:00 to 07:00, 01:00 is
  // a quarter along, at 140.
  const xOf = (instant: string) =>
    Math.min(1, Math.max(0, (Date.parse(instant) - start) / length)) * width;
  const placeOf = ({ started_at, ended_at }: Stretch) => ({
    x: xOf(started_at),
    width: Math.max(0, xOf(ended_at) - xOf(started_at)),
    y: 8,
    height: 16,
  });
  const segments = stretchesOf(night.segments);
  const gaps = gapsBetween(segments);
  const spans = night.segments.flatMap(({ details }) => details.stage_spans ?? []);

  const times = (stretch: Stretch) => stretchText(stretch, zone);
  const label = [
    `Asleep ${formatMinutes(night.asleep_minutes)}, Awake ${formatMinutes(night.awake_minutes)}. `,
    `${segments.map(times).join('; ')}. `,
    spans
      .map((span) => `${span.stage === 'awake' ? 'Awake' : span.stage} ${times(span)}`)
      .join('; '),
    ...gaps.map((gap) => `; Awake ${times(gap)}`),
  ].join('');

  // With stage spans the background has the awake colour, so time that no span covers looks awake.
  // Without them it is a neutral colour, as no stages are known.
  return (
    <Drawing width={width} height={46} label={label}>
      <clipPath id={rounded}>
        <rect y={8} width={width} height={16} rx={8} />
      </clipPath>
      <g clipPath={`url(#${rounded})`}>
        <rect
          y={8}
          width={width}
          height={16}
          fill={spans.length > 0 ? sleepStageColors.awake : colorTokens.fgMuted}
        />
        {spans.map((span) => (
          <rect key={span.started_at} {...placeOf(span)} fill={sleepStageColors[span.stage]} />
        ))}
        {gaps.map((gap) => (
          <rect key={gap.started_at} {...placeOf(gap)} fill={sleepStageColors.awake}>
            <title>{`Awake ${times(gap)}`}</title>
          </rect>
        ))}
      </g>
      <text y={41}>{formatClockTime(night.started_at, zone)}</text>
      <text x={width} y={41} textAnchor="end">
        {formatClockTime(night.ended_at, zone)}
      </text>
    </Drawing>
  );
}
