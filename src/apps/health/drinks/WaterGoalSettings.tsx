/*
 * Edits the daily water goal and the list of containers. Goal and containers are read from
 * `shown`, and every edit goes out through `change`, so the next edit builds on the one before
 * even if that is not yet saved. A container edit replaces the whole list. The buttons keep the
 * list between one and four containers: the last one cannot be removed, and the button to add
 * disappears at four.
 */
import { Minus, Plus, X } from 'lucide-react';
import { useState } from 'react';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { CommitOnBlurNumber } from '#/ui/fields/CommitOnBlurNumber.tsx';
import { readNumber } from '#/ui/fields/numberRange.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useKeyedRows } from '#/ui/page/keyedRows.ts';
import { litresText } from '../figures.ts';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import type { HealthSettings, WaterContainer } from '../records.ts';
import { useSettingsChanges } from './client.ts';
import { goalWithinLimits, mostWaterGoal } from './drinks.ts';
import { ContainerIcon } from './WaterCard.tsx';
import styles from './WaterGoalSettings.module.css';

/**
 * The values that a new row starts with; its name is selected on focus, so that typing replaces
 * it.
 */
const newContainer = { name: 'Glass', size_ml: 250, icon: 'icon:glass-water' };

/** The daily goal, and the containers that the user drinks from. */
export function WaterGoalSettings({ settings }: { settings: HealthSettings }) {
  const changes = useSettingsChanges(settings);
  const { shown, change } = changes;
  const { water_goal_ml: goal, water_containers: containers } = shown;
  // The buttons and the field all set the goal through here, so the limits hold for each of them.
  // Decreasing a goal of 50 ml asks for -50 and gives 1; increasing 19,950 ml asks for 20,050 and
  // gives 20,000. The field works in litres and multiplies by 1000 first; text that cannot be read
  // leaves the goal as it was.
  const changeGoal = (millilitres: number) =>
    change({ water_goal_ml: goalWithinLimits(millilitres) });
  // Containers have no id and two may be identical, so the keys of the rows come from here and not
  // from the containers or their positions.
  const rows = useKeyedRows(containers);
  // Tells a row that was just added from the last row of a list that was merely opened, which must
  // not take the focus. It is never set back, as `autoFocus` acts only when a row mounts.
  const [hasAdded, setAdded] = useState(false);
  const add = () => {
    // Set before the list changes, so that the new row already mounts with `isNew`. The container
    // must go at the end, because `isNew` looks at the last row.
    setAdded(true);
    changeContainers([...containers, newContainer]);
  };
  // `add` can use this constant although it is declared later, since `add` runs only on a press.
  const changeContainers = (water_containers: WaterContainer[]) => change({ water_containers });

  return (
    <>
      <fieldset className={styles.line} aria-label="Goal">
        <span className={styles.name}>Goal</span>
        <IconButton
          label="Decrease goal"
          disabled={goal <= 1}
          onClick={() => changeGoal(goal - 100)}
        >
          <Minus size={16} aria-hidden="true" />
        </IconButton>
        <span className={styles.number}>
          <CommitOnBlurInput
            aria-label="Goal in litres"
            inputMode="decimal"
            autoComplete="off"
            value={litresText(goal)}
            problemOf={goalProblem}
            onCommit={(text) => changeGoal((readNumber(text) ?? goal / 1000) * 1000)}
          />
        </span>
        L
        <IconButton
          label="Increase goal"
          disabled={goal >= mostWaterGoal}
          onClick={() => changeGoal(goal + 100)}
        >
          <Plus size={16} aria-hidden="true" />
        </IconButton>
      </fieldset>
      <span className={styles.name}>What I drink from</span>
      {rows.map(({ row: container, key }, index) => (
        <ContainerFields
          key={key}
          container={container}
          number={index + 1}
          isNew={hasAdded && index === containers.length - 1}
          onChange={(edit) => changeContainers(containers.with(index, { ...container, ...edit }))}
          onRemove={
            containers.length > 1
              ? () => changeContainers(containers.toSpliced(index, 1))
              : undefined
          }
        />
      ))}
      {containers.length < 4 && (
        <div>
          <Button variant="ghost" size="sm" onClick={add}>
            <Plus size={16} aria-hidden="true" /> Add another
          </Button>
        </div>
      )}
      <HealthSaveFailure saving={changes} again={changes.again} />
    </>
  );
}

/**
 * Returns undefined for a goal that may be committed. The bounds are the 1 ml and 20,000 ml of
 * `goalWithinLimits` in litres, and must change together with them. Text that is no number counts
 * as 0 and so gets the message.
 */
function goalProblem(text: string): string | undefined {
  const litres = readNumber(text) ?? 0;
  return litres >= 0.001 && litres <= 20 ? undefined : 'Enter a number from 0.001 to 20.';
}

interface ContainerFieldsProps {
  container: WaterContainer;
  number: number;
  /** Its name is typed next. */
  isNew: boolean;
  /**
   * Takes only the fields that changed; the parent lays them over the container.
   */
  onChange: (edit: Partial<WaterContainer>) => void;
  /**
   * Undefined for the only container, which then has no button to remove it.
   */
  onRemove: (() => void) | undefined;
}

/**
 * A size of null and a missing icon are not passed on, so the container keeps the value it had.
 * While `isNew` holds, each focus of the name selects all of it.
 */
function ContainerFields({ container, number, isNew, onChange, onRemove }: ContainerFieldsProps) {
  const { name, size_ml, icon } = container;
  return (
    <div className={styles.container}>
      <div className={styles.line}>
        <ContainerIcon icon={icon} />
        <CommitOnBlurInput
          aria-label={`Container ${number} name`}
          autoFocus={isNew}
          onFocusCapture={({ currentTarget }) => isNew && currentTarget.select()}
          required
          maxLength={40}
          value={name}
          problemOf={(text) => (text.trim() ? undefined : 'Enter a name.')}
          onCommit={(name) => onChange({ name })}
        />
        <span className={styles.number}>
          <CommitOnBlurNumber
            aria-label={`${name} size in millilitres`}
            required
            min={1}
            max={5000}
            value={size_ml}
            onCommit={(size) => size !== null && onChange({ size_ml: size })}
          />
        </span>
        ml
        {onRemove && (
          <IconButton label={`Remove ${name}`} onClick={onRemove}>
            <X size={16} aria-hidden="true" />
          </IconButton>
        )}
      </div>
      <IconField
        label={`${name} icon`}
        context="drinks"
        icon={icon}
        fallback="icon:glass-water"
        showColor={false}
        onChange={({ icon }) => icon && onChange({ icon })}
      />
    </div>
  );
}
