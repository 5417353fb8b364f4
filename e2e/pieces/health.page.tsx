/*
 * Shows the shared parts of Health on one page, fed from two sources. The medicine card, the
 * treatment list and the icons get constants declared here or the imported list of types, so their
 * text hardly varies. Water instead goes through the app's own hooks: it reads a range of days,
 * draws them as bars, and its button saves through the same mutation that the failure message
 * watches. One date, taken when the module loads, ties the constants and the water range together.
 */
import { useState } from 'react';
import { useHealthDays } from '#/apps/health/client.ts';
import { DayValueBars } from '#/apps/health/DayValueBars.tsx';
import { useWaterSaves } from '#/apps/health/drinks/client.ts';
import { litresText } from '#/apps/health/figures.ts';
import { HealthCard } from '#/apps/health/HealthCard.tsx';
import { HealthSaveFailure } from '#/apps/health/HealthSaveFailure.tsx';
import { HealthTypeIcon } from '#/apps/health/HealthTypeIcon.tsx';
import { HealthTypeLabel } from '#/apps/health/HealthTypeLabel.tsx';
import { healthTypes } from '#/apps/health/healthTypes.ts';
import { WeeklyLimitStrip } from '#/apps/health/medicines/WeeklyLimitStrip.tsx';
import { RemedyUseTime } from '#/apps/health/remedies/RemedyUseTime.tsx';
import type { RemedyUse, TreatmentPlanItem } from '#/apps/health/remedies/records.ts';
import { TreatmentsBySymptom } from '#/apps/health/remedies/TreatmentsBySymptom.tsx';
import { addDays, dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';

/**
 * Read once at load, so the records below and the water range stay on the same day even if the
 * page is open past midnight.
 */
const today = toIsoDate();

/**
 * The spec relies on these values: 08:10 is in the name of the correction button, `use` ends the
 * address of the request, and revision 3 must come back as `expected_revision`.
 */
const use: RemedyUse = {
  uuid: 'use',
  remedy_uuid: 'tablets',
  episode_uuid: null,
  used_at: dayTimeToDate(today, '08:10').toISOString(),
  helped: null,
  revision: 3,
  dose_uuid: null,
};

/**
 * Its dates are relative to `today`, so it stays done yesterday and due again tomorrow whenever
 * the page runs. The page lists it twice, the copy differing only in its time (21:00) and in not
 * being due.
 */
const cream: TreatmentPlanItem = {
  symptom_uuid: 'eczema',
  symptom_name: 'Eczema',
  episode_word: 'flare',
  flare_day: 4,
  remedy: {
    uuid: 'cream',
    name: 'Cortisone cream',
    strength: '1%',
    medicine_uuid: 'tube',
    action: null,
    schedule: null,
    outcomes: { yes: 0, partly: 0, no: 0, unsure: 0 },
    use_count: 0,
    latest_outcome: null,
  },
  day: today,
  time: '09:00',
  due: true,
  places: [{ name: 'Left wrist' }, { name: 'Neck' }],
  status: null,
  episode_uuids: [],
  last_done: addDays(today, -1),
  next_due: addDays(today, 1),
};

export default function HealthPiecesPage() {
  return (
    <main style={{ display: 'grid', gap: 24, maxWidth: 680, padding: 16 }}>
      <h1>What the areas of Health share</h1>
      <Water />
      <HealthCard kind="medicine" name="Taken">
        <RemedyUseTime symptomUuid="headache" use={use} />
        <WeeklyLimitStrip medicine={{ weekly_limit: 4, weekly_taken: 1.5 }} />
        <WeeklyLimitStrip medicine={{ weekly_limit: 40, weekly_taken: 40 }} />
        <TreatmentsBySymptom items={[cream, { ...cream, time: '21:00', due: false }]} />
      </HealthCard>
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
        {healthTypes.map((type) => (
          <HealthTypeIcon key={type} type={type} />
        ))}
      </div>
      <p>
        After <HealthTypeLabel type="sleep">a short night</HealthTypeLabel> comes a headache.
      </p>
    </main>
  );
}

function Water() {
  const [selected, select] = useState<string>();
  // Both ends count: 13 days back from Mon 9 Mar is Tue 24 Feb, which makes 14 bars. Until the
  // data arrives the list is empty, so `days.at(-1)` is undefined and the card has no total. A day
  // with 0 ml is passed to the bars as null, not as a zero.
  const days = useHealthDays(addDays(today, -13), today).data?.days ?? [];
  const { adding } = useWaterSaves(today);
  return (
    <HealthCard kind="water" name="Water" href="/water" value={days.at(-1)?.totals.water_ml}>
      <DayValueBars
        label="Water"
        unit="L"
        days={days.map(({ date, totals }) => ({ date, value: totals.water_ml || null }))}
        format={litresText}
        reference={2000}
        referenceLabel="goal"
        colour={colorTokens.info}
        selected={selected}
        onSelect={select}
      />
      <Button onClick={() => adding.mutate(250)}>Drink</Button>
      <HealthSaveFailure saving={adding} />
    </HealthCard>
  );
}
