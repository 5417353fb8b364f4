/*
 * Edits a category or creates an area or activity in one form dialog. The `editing` prop is split
 * into `old` and `parent`, and from then on their presence decides the title, the fields and the
 * request. On submit, the form's starting values and its draft go through the same `bodyOf`, so
 * that the save gets a comparable before and after.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { colorIndexOf } from '../categories.ts';
import { type CategoryBody, useSaveCategory } from '../client.ts';
import type { TimeCategory } from '../records.ts';

export type CategoryEditing =
  | { kind: 'edit'; category: TimeCategory }
  | { kind: 'create'; parent?: TimeCategory; areaCount: number };

interface TimeCategoryEditorProps {
  editing: CategoryEditing;
  /**
   * Lets the caller use the saved category, such as the timer form, which selects it at once.
   */
  onSaved?: (category: TimeCategory) => void;
  onClose: () => void;
}

export function TimeCategoryEditor({ editing, onSaved, onClose }: TimeCategoryEditorProps) {
  const old = editing.kind === 'edit' ? editing.category : undefined;
  const parent = editing.kind === 'create' ? editing.parent : undefined;
  const oldIcon = normalizeIconReference(old?.icon);
  // A draft of a new category is kept under a key with the parent's id, so drafts for different
  // areas do not mix; all new areas share one key. An edit passes no key.
  const form = useForm(
    {
      name: old?.name ?? '',
      icon: oldIcon,
      color: firstColor(editing),
      archived: old?.archived ?? false,
    },
    old ? {} : { keptAs: `new category in ${parent?.id}` },
  );
  const { draft, from, change } = form;
  const save = useSaveCategory(old, {
    form,
    onSaved: (_sent, saved) => onSaved?.(saved),
  });
  const { icon, color } = draft;
  const name = draft.name.trim();
  // The icon is left out while it equals the normalized old one, so saving another field does not
  // send the normalized form. That test reads the current draft, not the argument, so the before
  // and after bodies both have an icon or both lack it. `archived` goes only with an edit and
  // `parent_id` only with a creation, null for an area.
  const bodyOf = ({ icon, archived, ...rest }: typeof draft): CategoryBody => ({
    ...rest,
    ...(draft.icon !== oldIcon && { icon }),
    ...(old ? { archived } : { parent_id: parent?.id ?? null }),
  });
  return (
    <FormDialog
      open
      title={
        old ? `Edit ${old.path}` : parent ? `Add an activity to ${parent.name}` : 'Add an area'
      }
      submitLabel={old ? 'Save' : 'Add'}
      canSubmit={name.length > 0 && name.length <= 60}
      saving={save}
      failed="Could not save the category."
      onSubmit={() => save.mutate({ from: bodyOf(from), to: bodyOf({ ...draft, name }) }, onClose)}
      onClose={onClose}
    >
      <FormField label="Name">
        <TextInput value={draft.name} maxLength={60} onChange={(name) => change({ name })} />
      </FormField>
      <IconField
        label="Icon & color"
        context="time"
        fallback="icon:clock"
        icon={icon}
        color={color}
        showColor
        allowNeutralColor={false}
        allowRemove
        onChange={(choice) => change({ icon: choice.icon, color: choice.color ?? color })}
      />
      {old && (
        <Checkbox
          label="Archived: hidden from pickers, kept in past reports"
          checked={draft.archived}
          onChange={(archived) => change({ archived })}
        />
      )}
    </FormDialog>
  );
}

/** Areas cycle through the eight colours. An activity starts with the colour of its area. */
function firstColor(editing: CategoryEditing): number {
  if (editing.kind === 'edit') return colorIndexOf(editing.category);
  // With 3 areas the next one gets colour 3; with 8 it gets 8 % 8 = 0 and the cycle starts again.
  return editing.parent ? colorIndexOf(editing.parent) : editing.areaCount % 8;
}
