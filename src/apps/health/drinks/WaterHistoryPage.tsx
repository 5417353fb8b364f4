/*
 * Fills the shared drink history page with what is particular to water. `DrinkHistoryPage` calls
 * the function below with a day and the settings, and gets back the parts to place: the day's card
 * and chart, the bars of the fourteen days, and the settings. The goal in the note, the chart and
 * the bars comes from the same settings, so they agree.
 */
import grid from '#/ui/page/pageGrid.module.css';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import { DayValueBars } from '../DayValueBars.tsx';
import { litresText } from '../figures.ts';
import { HealthNudgesSettings } from '../phone/HealthNudgesSettings.tsx';
import { DrinkHistoryPage } from './DrinkHistoryPage.tsx';
import { WaterCard } from './WaterCard.tsx';
import { WaterDayChart } from './WaterDayChart.tsx';
import { WaterGoalSettings } from './WaterGoalSettings.tsx';

export function WaterHistoryPage() {
  return (
    <DrinkHistoryPage kind="water" title="Water history">
      {(day, settings) => ({
        intake: (
          <>
            <WaterCard day={day} settings={settings} />
            <WaterDayChart day={day} goal={settings.water_goal_ml} />
          </>
        ),
        heading: 'Last fourteen days',
        note: `goal ${litresText(settings.water_goal_ml)} L`,
        // `|| null` turns a total of 0 ml into a day without a value. The remaining props are
        // passed on to the bars untouched.
        chart: ({ days, ...choosing }) => (
          <DayValueBars
            days={days.map(({ date, totals }) => ({ date, value: totals.water_ml || null }))}
            label="Water over fourteen days"
            unit="L"
            format={litresText}
            reference={settings.water_goal_ml}
            referenceLabel="goal"
            colour={colorTokens.info}
            {...choosing}
          />
        ),
        settings: (
          <section className={grid.ruledStack} aria-label="Water settings">
            <WaterGoalSettings settings={settings} />
            <HealthNudgesSettings kind="water" />
          </section>
        ),
      })}
    </DrinkHistoryPage>
  );
}
