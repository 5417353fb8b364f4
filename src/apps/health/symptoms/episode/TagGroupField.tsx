/*
 * Shows a group's tags as chips to switch on or off, with an input for adding others. Both report
 * through `onChange` as a record of only the labels that change, true to add and false to remove.
 * The chosen labels stay with the parent, which has to pass them back as `values`.
 */
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { ToggleChips } from '#/ui/kit/ChoiceButtons.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import type { TagGroup } from '../../records.ts';
import type { LabelChange } from '../records.ts';
import { useTagBox } from '../useTagBox.ts';

export interface TagGroupFieldProps {
  group: TagGroup;
  /** The episode's labels of this group, including those that the group doesn't list. */
  values: readonly string[];
  onChange: (change: LabelChange) => void;
}

export function TagGroupField({ group, values, onChange }: TagGroupFieldProps) {
  const box = useTagBox((text) => {
    // Commas separate tags, and the empty array drops blank pieces: "dry, , left" adds two. Text
    // with nothing but commas and spaces reports no change.
    const add = text.split(',').flatMap((piece) => piece.trim() || []);
    if (add.length > 0) onChange(Object.fromEntries(add.map((label) => [label, true])));
  });
  const icons = new Map(group.tags.map(({ label, icon }) => [label, icon]));
  // The group's own tags come first, in their order, then the labels it doesn't list. The set
  // keeps a label that is in both from appearing twice.
  const labels = [...new Set([...icons.keys(), ...values])];
  const toggle = (chosen: string[]) => {
    // The chips hand over the whole new selection, so the label that was pressed is the one whose
    // state differs from `values`.
    const toggled = labels.find((label) => chosen.includes(label) !== values.includes(label));
    if (toggled !== undefined) onChange({ [toggled]: chosen.includes(toggled) });
  };
  const options = labels.map((label) => ({
    value: label,
    label: (
      <>
        {icons.get(label) && <AppIcon icon={icons.get(label)} size="xs" />}
        {label}
      </>
    ),
  }));
  return (
    <Panel
      name={group.name}
      framed={false}
      icon={<AppIcon icon={group.icon} fallback="icon:target" size="xs" />}
    >
      {labels.length > 0 && (
        <ToggleChips
          label="Tags"
          hideLabel
          named
          options={options}
          values={values}
          onChange={toggle}
        />
      )}
      <TextInput size="sm" aria-label={`Add a tag to ${group.name}`} {...box} />
    </Panel>
  );
}
