/*
 * Charts the water of one day from `runningTotals`, which gives each drink its minute and the
 * total before and after it. A narrow screen gets dots on a time line; a wide one gets a stepped
 * line of the running total beside the even pace towards the goal. Both map the 1440 minutes of a
 * day to the width of the drawing, and both put the same figures into a spoken label.
 */
import { minuteOfDay, minutesToClock } from '#/ui/dates/clock.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import drawing from '../Drawing.module.css';
import { Drawing } from '../Drawing.tsx';
import { hourText, litresText, multiplesOf } from '../figures.ts';
import type { HealthDay } from '../records.ts';
import { evenPaceTarget, runningTotals } from './drinks.ts';

interface WaterDayChartProps {
  day: HealthDay;
  goal: number;
}

type Drink = ReturnType<typeof runningTotals>[number];

const litres = (millilitres: number) => `${litresText(millilitres)} L`;
const spoken = (drinks: Drink[]) =>
  drinks.map(({ time, total }) => `${time}: ${litres(total)}`).join('; ');
const sixHourly = multiplesOf(6, 0, 24);

/** When water was drunk; on a wide screen, as a running total against an even pace. */
export function WaterDayChart(props: WaterDayChartProps) {
  // Each branch is a component of its own, so the hooks of `RunningTotal` run only while it is the
  // one shown.
  return useWideScreen() ? <RunningTotal {...props} /> : <TimeLine day={props.day} />;
}

function TimeLine({ day }: { day: HealthDay }) {
  const drinks = runningTotals(day);
  // Without drinks the time line is left out entirely, while the wide chart still has a goal and a
  // pace to show.
  if (drinks.length === 0) return null;
  // Minute 0 lies at 8, noon at 170 and minute 1440 at 332, which are the ends and the middle of
  // the grid line.
  const xOf = (minute: number) => 8 + (minute / 1440) * 324;
  return (
    <Drawing width={340} height={90} label={`Water through the day. ${spoken(drinks)}`}>
      <path className={drawing.grid} d="M8 44H332" />
      {drinks.map((drink, index) => {
        const x = xOf(drink.minute);
        // A total is written only if the next drink is more than 36 units away, which is 160
        // minutes, so that texts do not run into each other. With drinks at 09:00, 10:00 and
        // 15:00, the first goes without, and the text at 10:00 already includes it.
        const next = drinks[index + 1];
        return (
          <g key={drink.uuid}>
            <Dot drink={drink} cx={x} cy={44} r={5} />
            {(!next || xOf(next.minute) - x > 36) && (
              <text x={Math.min(320, Math.max(20, x))} y={30} textAnchor="middle">
                {litres(drink.total)}
              </text>
            )}
          </g>
        );
      })}
      {sixHourly.map((hour) => (
        <text
          key={hour}
          x={xOf(hour * 60)}
          y={84}
          textAnchor={hour === 0 ? 'start' : hour === 24 ? 'end' : 'middle'}
        >
          {hourText(hour)}
        </text>
      ))}
    </Drawing>
  );
}

function RunningTotal({ day, goal }: WaterDayChartProps) {
  const now = useNow();
  const width = useDeviceClass() === 'mobile' ? 340 : 560;
  const drinks = runningTotals(day);
  const total = day.totals.water_ml;
  // The 1 keeps `yOf` from dividing by zero when goal and total are both 0. The factor leaves
  // headroom: the larger of the two is drawn at about y 39, not at the top of the plot at 22.
  const top = Math.max(goal, total, 1) * 1.15;
  const xOf = (minute: number) => 34 + (minute / 1440) * (width - 40);
  const yOf = (millilitres: number) => 150 - (millilitres / top) * 128;
  const point = (minute: number, millilitres: number) => `${xOf(minute)},${yOf(millilitres)}`;
  // The line of today ends at the present minute in the day's own time zone; for another date it
  // runs to the end of the day.
  const present = day.date === toIsoDate(now, day.timezone) ? minuteOfDay(now, day.timezone) : 1440;
  // Each drink adds two points at the same minute, which makes the line rise upright. Drinks of
  // 250 ml at 09:00 and 500 ml at 11:00 give 0 and 250 at minute 540, then 250 and 750 at minute
  // 660. Inside `flatMap`, `total` is the drink's running total and hides the day's total that the
  // last point uses.
  const steps = [
    point(0, 0),
    ...drinks.flatMap(({ minute, before, total }) => [point(minute, before), point(minute, total)]),
    // `present` is only updated now and then: a drink may be newer.
    point(Math.max(present, drinks.at(-1)?.minute ?? 0), total),
  ];
  // The pace is straight between its bends at 09:00 and 21:00, so four points draw it exactly.
  const evenPace = [0, 540, 1260, 1440].map((minute) =>
    point(minute, evenPaceTarget(goal, minute)),
  );
  // Speaks the pace at steps of three hours: a goal of 2000 ml asks for 500 ml by 12:00 and 1000
  // ml by 15:00.
  const paceSpoken = multiplesOf(180, 540, 1260)
    .map((minute) => `${minutesToClock(minute)}: ${litres(evenPaceTarget(goal, minute))}`)
    .join('; ');
  const label = `Water through the day. ${spoken(drinks) || 'None recorded'}. Even pace: ${paceSpoken}`;
  return (
    <Drawing width={width} height={178} label={label}>
      {[goal / 2, goal].map((amount) => (
        <g key={amount}>
          <path className={drawing.grid} d={`M34 ${yOf(amount)}H${width - 6}`} />
          <text x={28} y={yOf(amount)} textAnchor="end" dominantBaseline="central">
            {litres(amount)}
          </text>
        </g>
      ))}
      <polyline className={drawing.dashed} points={evenPace.join(' ')} />
      <polyline
        points={steps.join(' ')}
        fill="none"
        stroke={colorTokens.info}
        strokeWidth={2.5}
        strokeLinejoin="round"
      />
      {drinks.map((drink) => (
        <Dot key={drink.uuid} drink={drink} cx={xOf(drink.minute)} cy={yOf(drink.total)} r={3} />
      ))}
      {sixHourly.map((hour) => (
        <text key={hour} x={xOf(hour * 60)} y={172} textAnchor={hour === 24 ? 'end' : 'middle'}>
          {hourText(hour)}
        </text>
      ))}
    </Drawing>
  );
}

function Dot({ drink, ...circle }: { drink: Drink; cx: number; cy: number; r: number }) {
  return (
    <circle {...circle} fill={colorTokens.info}>
      <title>{`${drink.time} · ${litres(drink.total)}`}</title>
    </circle>
  );
}
