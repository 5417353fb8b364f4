/*
 * Adds a shopping preference, or edits or removes an existing one, in a form dialog. useForm keeps
 * a draft that the fields update through change, and submitting hands the pair from and draft to
 * the save mutation, with onClose as its second argument. Removing takes the same route without a
 * body. Both mutations feed the dialog's saving state, and the Remove button is busy with either.
 */
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useRemovePreference, useSavePreference } from './client.ts';
import {
  type PreferenceBody,
  type PreferenceGroup,
  preferenceGroups,
  type ShoppingPreference,
} from './records.ts';

interface PreferenceDialogProps {
  group: PreferenceGroup;
  /**
   * Undefined means that a new preference is being added. That decides the starting values, the
   * key of the draft, and whether the group choice or the Remove button is shown.
   */
  edited: ShoppingPreference | undefined;
  onClose: () => void;
}

/**
 * Select works with text values, so "neither" stands in for a sentiment of null. The form converts
 * it in both directions, and it must not end up in a PreferenceBody.
 */
const sentiments = [
  { value: 'neither', label: 'Neither' },
  { value: 'liked', label: 'Liked' },
  { value: 'avoided', label: 'Avoided' },
] as const;

export function PreferenceDialog({ group, edited, onClose }: PreferenceDialogProps) {
  // Held outside the draft because it also forms part of the keptAs key: choosing another group
  // while adding switches from "new preference size" to "new preference brand". While editing, no
  // group choice is rendered, so it stays at group.value.
  const [kind, setKind] = useState(group.value);
  // The source fields have no input here, but an edit must carry them along, or saving would lose
  // where the preference came from. Empty words become null, as in onChange below and in bodyOf,
  // so that a cleared field and a missing one count as the same value.
  const form = useForm<PreferenceBody>(
    {
      group: kind,
      label: edited?.label ?? '',
      value: edited?.value ?? '',
      words: edited?.words || null,
      sentiment: edited?.sentiment ?? null,
      source: edited?.source ?? 'you',
      source_date: edited?.source_date,
      source_chat: edited?.source_chat,
    },
    edited
      ? { keptAs: `preference ${edited.uuid}`, texts: ['words'] }
      : { keptAs: `new preference ${kind}` },
  );
  const { draft, from, change } = form;
  const save = useSavePreference(edited?.uuid, { form });
  // A hook can't be called conditionally, so this one also runs while adding. Its mutation needs
  // an existing preference, which is why the button for it is rendered only if there is one.
  const remove = useRemovePreference(edited);
  // Only a name is required: "  " trims to an empty text and disables Save, while the other fields
  // may stay empty.
  return (
    <FormDialog
      open
      sheet
      title={group.label}
      submitLabel="Save"
      canSubmit={draft.label.trim() !== ''}
      saving={[save, remove]}
      failed="Could not save."
      onSubmit={() => save.mutate({ from, to: draft }, onClose)}
      onClose={onClose}
    >
      {!edited && (
        <FormField label="Group">
          <Select options={preferenceGroups} value={kind} onChange={setKind} />
        </FormField>
      )}
      <FormField label="Name">
        <TextInput
          required
          autoFocus={!edited}
          maxLength={255}
          value={draft.label}
          onChange={(label) => change({ label })}
        />
      </FormField>
      <FormField label="Value">
        <TextInput maxLength={1000} value={draft.value} onChange={(value) => change({ value })} />
      </FormField>
      <FormField label="Your words">
        <TextArea
          rows={2}
          maxLength={2000}
          value={draft.words ?? ''}
          onChange={(words) => change({ words: words || null })}
        />
      </FormField>
      <FormField label="Liked or avoided">
        <Select
          options={sentiments}
          value={draft.sentiment ?? 'neither'}
          onChange={(chosen) => change({ sentiment: chosen === 'neither' ? null : chosen })}
        />
      </FormField>
      {edited && (
        <div>
          <Button
            variant="link"
            busy={[save, remove]}
            onClick={() => remove.mutate(undefined, onClose)}
          >
            Remove
          </Button>
        </div>
      )}
    </FormDialog>
  );
}
