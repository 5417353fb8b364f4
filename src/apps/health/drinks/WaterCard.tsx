/*
 * Draws one day's water: the total against the goal, a button for each drink and a button for each
 * container. Presses go to the two mutations of `useWaterSaves`, and the card keeps no state of
 * its own, so a change becomes visible only through a new `day` prop. A failure of either mutation
 * is reported below the buttons.
 */
import { Check, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { ProgressBar } from '#/ui/kit/ProgressBar.tsx';
import { Muted } from '../ChartSection.tsx';
import { litresText } from '../figures.ts';
import { HealthCard } from '../HealthCard.tsx';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import type { HealthDay, HealthSettings } from '../records.ts';
import { useWaterSaves } from './client.ts';
import styles from './drinks.module.css';
import { drinksOf } from './drinks.ts';

export interface WaterCardProps {
  day: HealthDay;
  settings: HealthSettings;
  /**
   * Makes the card link to the water history, opened at this card's day.
   */
  linked?: boolean;
  hideName?: boolean;
  /** A chart. */
  children?: ReactNode;
}

/** A day's water against the goal. Pressing a container adds a drink, pressing a drink removes it. */
export function WaterCard({ day, settings, linked, hideName, children }: WaterCardProps) {
  const { water_goal_ml: goal, water_containers: containers } = settings;
  // Taken from the day's totals and not summed from `drinks`, because `withEvents` keeps the total
  // that was read and only moves it by the difference.
  const total = day.totals.water_ml;
  const drinks = drinksOf(day, 'water');
  const { adding, removing } = useWaterSaves(day.date);
  return (
    <HealthCard
      kind="water"
      name="Water"
      href={linked ? `/water/history?date=${day.date}` : undefined}
      hideName={hideName}
      value={
        <>
          {total >= goal && (
            <Check className={styles.met} size={16} role="img" aria-label="Water goal met" />
          )}
          {litresText(total)} L <Muted>of {litresText(goal)}</Muted>
        </>
      }
    >
      <ProgressBar className={styles.progress} label="Water goal" value={total} max={goal} />
      <fieldset className={styles.vessels} aria-label="Drinks in order">
        <div className={styles.drinks}>
          {drinks.map((drink) => {
            // A drink that is still unsaved is made inert, since removal goes by `uuid` and needs
            // one that is saved.
            const { uuid, details } = drink;
            // A drink records its amount but not its container, so the container is found again by
            // size. A 250 ml drink is called "Glass" while a glass of 250 ml is in the settings,
            // and "Water" once that glass is changed to 300 ml. Of two containers with equal size,
            // the first gives the name and icon.
            const container = containers.find(({ size_ml }) => size_ml === details.amount_ml);
            const label = `${container?.name ?? 'Water'}, ${details.amount_ml} ml. Press to remove`;
            return (
              <button
                key={uuid}
                type="button"
                className={styles.drink}
                inert={isUnsaved(uuid)}
                title={label}
                aria-label={label}
                onClick={() => removing.mutate(uuid)}
              >
                <ContainerIcon icon={container?.icon} />
              </button>
            );
          })}
        </div>
        <div className={styles.containers}>
          {containers.map(({ name, size_ml, icon }, index) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: two containers may be identical.
              key={index}
              type="button"
              className={styles.add}
              aria-label={`Add ${name}, ${size_ml} ml`}
              onClick={() => adding.mutate(size_ml)}
            >
              <Plus size={12} aria-hidden="true" />
              <ContainerIcon icon={icon} />
              <small>{size_ml}</small>
            </button>
          ))}
        </div>
      </fieldset>
      <HealthSaveFailure saving={[adding, removing]} />
      {children}
    </HealthCard>
  );
}

/**
 * Falls back to the glass when there is no icon, as for a drink whose size matches no container.
 */
export function ContainerIcon({ icon }: { icon: string | undefined }) {
  return <AppIcon icon={icon} size="lg" fallback="icon:glass-water" />;
}
