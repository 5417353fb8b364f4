/*
 * Keeps the typed name as a form's draft and sends it when the form is submitted. The form is also
 * handed to `useAddSymptom`, which ties the save to the draft, and a failed save is told below the
 * field.
 */
import type { FormEvent } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { HealthSaveFailure } from '../HealthSaveFailure.tsx';
import { useAddSymptom } from './client.ts';
import look from './symptoms.module.css';

/** Adds one symptom after the other. */
export function NewSymptomForm() {
  const form = useForm({ name: '' }, { keptAs: 'new symptom', staysOpen: true });
  const adding = useAddSymptom(form);
  // Spaces alone count as empty. The field shows the untrimmed draft, as a space between two words
  // could not be typed otherwise.
  const name = form.draft.name.trim();
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (name) adding.mutate(name);
  };
  return (
    <form className={look.stack} onSubmit={submit}>
      <div className={look.boxAndButton}>
        <TextInput
          size="sm"
          aria-label="New symptom"
          placeholder="New symptom"
          maxLength={120}
          value={form.draft.name}
          onChange={(name) => form.change({ name })}
        />
        <Button type="submit" size="sm" disabled={!name}>
          Add
        </Button>
        <CancelButton form={form} size="sm" />
      </div>
      <HealthSaveFailure saving={adding} />
    </form>
  );
}
