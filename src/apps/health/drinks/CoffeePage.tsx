/*
 * Fills the shared drink history page with what is particular to coffee. `DrinkHistoryPage` reads
 * the chosen day and calls the function given as its child, which returns the intake controls, the
 * chart and the settings. The card, the form and the list of times all work from that same `day`.
 * The settings appear only where the platform can schedule notifications.
 */
import { Plus } from 'lucide-react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { isUnsaved } from '#/platform/randomId.ts';
import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import grid from '#/ui/page/pageGrid.module.css';
import { Muted } from '../ChartSection.tsx';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import { HealthNudgesSettings } from '../phone/HealthNudgesSettings.tsx';
import type { HealthDay } from '../records.ts';
import { CoffeeCard } from './CoffeeCard.tsx';
import { CoffeeTimeButton } from './CoffeeTimeButton.tsx';
import { CoffeeTimesChart } from './CoffeeTimesChart.tsx';
import { useAddCoffee } from './client.ts';
import { DrinkHistoryPage } from './DrinkHistoryPage.tsx';
import styles from './drinks.module.css';
import { drinksOf } from './drinks.ts';

export function CoffeePage() {
  const { notifications } = usePlatform();
  return (
    <DrinkHistoryPage kind="coffee" title="Coffee">
      {(day) => ({
        intake: (
          <>
            <CoffeeCard day={day} />
            <AddCoffeeForm day={day} />
            <CoffeeTimeList day={day} />
          </>
        ),
        heading: 'When you had coffee',
        note: 'Each dot is one coffee',
        // All rows use the chosen day's zone, so that their dots can be compared on one axis.
        chart: (recent) => <CoffeeTimesChart {...recent} zone={day.timezone} />,
        settings: notifications.scheduling && (
          <section className={grid.ruledStack} aria-label="Coffee settings">
            <HealthNudgesSettings kind="coffee" />
          </section>
        ),
      })}
    </DrinkHistoryPage>
  );
}

/**
 * Adds a coffee to `day` at a typed time. If that day is today, the field's `max` is the current
 * time, and the browser's validation holds back a later one: at 14:05, a coffee at 14:10 is not
 * submitted. Other days have no such limit.
 */
function AddCoffeeForm({ day }: { day: HealthDay }) {
  // `useNow` only re-renders the form: its time may be up to a minute old.
  const now = Math.max(useNow(), Date.now());
  // The date is part of the name the draft is kept under, so a time typed for one day does not
  // turn up on another.
  const form = useForm(
    { time: '09:00' },
    { keptAs: `coffee on ${day.date}`, staysOpen: true, nextKeeps: ['time'] },
  );
  const { time } = form.draft;
  // Used as the button's `key`: when the count goes from 2 to 3, React replaces the pressed button
  // with a new one.
  const count = drinksOf(day, 'coffee').length;
  const adding = useAddCoffee(day.date, form);
  return (
    <form
      className={styles.line}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        adding.mutate(time);
      }}
    >
      <label>
        Add coffee at
        <input
          type="time"
          required
          className={classes(forms.textControl, styles.time)}
          max={day.date === toIsoDate(now) ? formatClockTime(now) : undefined}
          value={time}
          onChange={(event) => form.change({ time: event.target.value })}
        />
      </label>
      {/* The second half of a double press is no second coffee. */}
      <Button key={count} type="submit" aria-label="Add coffee" disabled={!time}>
        <Plus size={16} aria-hidden="true" />
      </Button>
      <CancelButton form={form} variant="link" size="sm" />
      <HealthSaveFailure saving={adding} />
    </form>
  );
}

/**
 * A coffee that is not saved yet gets plain text instead of a button, so its time can't be
 * corrected so far. It still counts in the numbering: if the second of three is unsaved, the
 * buttons are numbers 1 and 3.
 */
function CoffeeTimeList({ day }: { day: HealthDay }) {
  const coffees = drinksOf(day, 'coffee');
  if (coffees.length === 0) return null;
  return (
    <>
      <div className={styles.times}>
        {coffees.map((coffee, index) =>
          isUnsaved(coffee.uuid) ? (
            <span key={coffee.uuid}>{formatClockTime(coffee.started_at)}</span>
          ) : (
            <CoffeeTimeButton key={coffee.uuid} coffee={coffee} number={index + 1} />
          ),
        )}
      </div>
      <Muted>Press a time to correct it</Muted>
    </>
  );
}
