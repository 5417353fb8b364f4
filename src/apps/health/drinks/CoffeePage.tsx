import { Plus } from 'lucide-react';
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { formatClockTime, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import grid from '#/ui/page/pageGrid.module.css';
import { Muted } from '../ChartSection.tsx';
import { HealthNudgesSettings } from '../phone/HealthNudgesSettings.tsx';
import type { HealthDay } from '../records.ts';
import { SaveFailure } from '../SaveFailure.tsx';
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
            <AddCoffeeForm date={day.date} />
            <CoffeeTimeList day={day} />
          </>
        ),
        heading: 'When you had coffee',
        note: 'Each dot is one coffee',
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

function AddCoffeeForm({ date }: { date: string }) {
  // `useNow` only re-renders the form: its time may be up to a minute old.
  const now = Math.max(useNow(), Date.now());
  const [time, setTime] = useState('09:00');
  const adding = useAddCoffee(date);
  return (
    <form
      className={styles.line}
      onSubmit={(event) => {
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
          max={date === toIsoDate(now) ? formatClockTime(now) : undefined}
          value={time}
          onChange={(event) => setTime(event.target.value)}
        />
      </label>
      <Button
        key={String(adding.isSuccess)}
        type="submit"
        aria-label="Add coffee"
        disabled={!time}
        busy={adding.isPending}
      >
        <Plus size={16} aria-hidden="true" />
      </Button>
      <SaveFailure write={adding} className={styles.failure} />
    </form>
  );
}

function CoffeeTimeList({ day }: { day: HealthDay }) {
  const coffees = drinksOf(day, 'coffee');
  if (coffees.length === 0) return null;
  return (
    <>
      <div className={styles.times}>
        {coffees.map((coffee, index) => (
          <CoffeeTimeButton key={coffee.uuid} coffee={coffee} number={index + 1} />
        ))}
      </div>
      <Muted>Press a time to correct it</Muted>
    </>
  );
}
