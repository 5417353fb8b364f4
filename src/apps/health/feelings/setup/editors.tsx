/*
 * Holds the editors for a feeling, a level and a tag. Each gets its item, a `change` function and
 * the state of its saves from `useItemEditor`. Feelings and levels hand these on to a shared form
 * for name, icon, colour and order, and add their own fields as children; a tag has a shorter
 * form. The editors keep no draft themselves: a field commits a small patch through `change`, and
 * the new value comes back in `item`.
 */
import type { ReactNode } from 'react';
import { CommitOnBlurNumber } from '#/ui/fields/CommitOnBlurNumber.tsx';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { useArchiveDefinition } from '../client.ts';
import styles from '../feelings.module.css';
import type { Feeling, FeelingLevel, FeelingsSetup } from '../records.ts';
import { TryAgain, type TryAgainProps } from '../TryAgain.tsx';
import { Field, SwitchField, TextField, TimeField } from './fields.tsx';
import { useItemEditor } from './useItemEditor.ts';

export interface EditorProps {
  uuid: string;
  setup: FeelingsSetup;
}

/**
 * The spread passes everything from the hook to the shared form, so a value added to what the hook
 * returns reaches `DefinitionEditor` too.
 */
export function FeelingEditor({ uuid, setup }: EditorProps) {
  const editor = useItemEditor('feelings', uuid, setup);
  return (
    <DefinitionEditor noun="feeling" {...editor}>
      <SwitchField
        label="Pleasant"
        checked={editor.item.pleasant}
        onChange={(pleasant) => editor.change({ pleasant })}
      />
    </DefinitionEditor>
  );
}

export function LevelEditor({ uuid, setup }: EditorProps) {
  const editor = useItemEditor('levels', uuid, setup);
  return (
    <DefinitionEditor noun="level" {...editor}>
      <LevelFields level={editor.item} onChange={editor.change} />
    </DefinitionEditor>
  );
}

/**
 * A tag has a `label` in place of a name, and neither colour nor order, so it can't use
 * `DefinitionEditor`. A removed icon becomes 'icon:circle', the one that a new tag starts with;
 * removal is not offered while the tag has that icon, as it would change nothing.
 */
export function TagEditor({ uuid, setup }: EditorProps) {
  const { item, change, ...ending } = useItemEditor('tags', uuid, setup);
  return (
    <>
      <TextField label="Tag" value={item.label} onCommit={(label) => change({ label })} />
      <IconField
        icon={item.icon}
        context="feelings"
        showColor={false}
        allowRemove={item.icon !== 'icon:circle'}
        onChange={({ icon }) => change({ icon: icon ?? 'icon:circle' })}
      />
      <Archive noun="tag" {...ending} />
    </>
  );
}

/**
 * What feelings and levels have in common. A level's item must fit this as well, and `uuid` is
 * left out because an item that is still being created is edited in the same form.
 */
type Definition = Omit<Feeling, 'uuid' | 'pleasant'>;

interface DefinitionEditorProps extends ArchiveProps {
  item: Definition;
  /**
   * Takes only the changed fields; the hook merges them into the item.
   */
  change: (patch: Partial<Definition>) => void;
  /** The fields that only its kind has. */
  children: ReactNode;
}

/**
 * Icon and colour go out in one patch, so that choosing both is one save. A removed icon falls
 * back to 'icon:heart', as for a new feeling. An order of null is dropped instead of sent, since
 * `order` has to be a number; 0 is valid, hence the comparison with null and not a test for truth.
 */
function DefinitionEditor({ item, change, children, ...ending }: DefinitionEditorProps) {
  return (
    <>
      <TextField label="Name" value={item.name} onCommit={(name) => change({ name })} />
      <IconField
        label="Icon and colour"
        icon={item.icon}
        color={item.colour}
        context="feelings"
        showColor
        allowRemove={item.icon !== 'icon:heart'}
        onChange={({ icon, color }) => change({ icon: icon ?? 'icon:heart', colour: color })}
      />
      <div className={styles.section}>
        {children}
        <Field label="Order" short>
          <CommitOnBlurNumber
            aria-label="Order"
            required
            min={0}
            max={2_147_483_647}
            value={item.order}
            onCommit={(order) => order !== null && change({ order })}
          />
        </Field>
      </div>
      <Archive {...ending} />
    </>
  );
}

/**
 * `as const` keeps the values as literal types; as plain strings they would not fit `rhythm`.
 */
const rhythms = [
  { value: 'through_day', label: 'Through the day' },
  { value: 'once_a_day', label: 'Once a day' },
] as const;

interface LevelFieldsProps {
  level: Omit<FeelingLevel, 'uuid'>;
  onChange: (patch: Partial<FeelingLevel>) => void;
}

/**
 * One field holds both whether there is a reminder and when: null is off. Switching on starts at
 * 18:00, and switching off discards the time, so a level with 07:30 that is turned off and on
 * again has 18:00. The time field is drawn only for a time, as it can't take null.
 */
function LevelFields({ level, onChange }: LevelFieldsProps) {
  return (
    <>
      <TextField
        label="From"
        name="Word for the low end"
        maxLength={40}
        value={level.low_word}
        onCommit={(low_word) => onChange({ low_word })}
      />
      <TextField
        label="To"
        name="Word for the high end"
        maxLength={40}
        value={level.high_word}
        onCommit={(high_word) => onChange({ high_word })}
      />
      <Field label="How often">
        <Select
          aria-label="How often"
          options={rhythms}
          value={level.rhythm}
          onChange={(rhythm) => onChange({ rhythm })}
        />
      </Field>
      <SwitchField
        label="High feels good"
        checked={level.high_is_good}
        onChange={(high_is_good) => onChange({ high_is_good })}
      />
      <SwitchField
        label="Remind me"
        checked={level.reminder_time !== null}
        onChange={(on) => onChange({ reminder_time: on ? '18:00' : null })}
      />
      {level.reminder_time !== null && (
        <TimeField
          name="Reminder time"
          value={level.reminder_time}
          onCommit={(reminder_time) => onChange({ reminder_time })}
        />
      )}
    </>
  );
}

interface ArchiveProps extends TryAgainProps {
  noun: string;
  archiving: ReturnType<typeof useArchiveDefinition>;
  /**
   * Undefined for an item that the server does not have yet or that is already archived. The
   * button is then disabled.
   */
  archive: (() => void) | undefined;
}

/**
 * Edits and archiving are separate saves that can fail separately, so each has its own message
 * below the button.
 */
function Archive({ noun, saving, archiving, archive }: ArchiveProps) {
  return (
    <>
      <Button
        variant="ghost"
        className={styles.start}
        busy={archiving}
        disabled={!archive}
        onClick={archive}
      >
        Archive {noun}
      </Button>
      <TryAgain saving={saving} />
      <HealthSaveFailure saving={archiving} />
    </>
  );
}
