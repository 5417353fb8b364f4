import { type FormEvent, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useHealthMutation } from '../client.ts';
import { SaveFailure } from '../SaveFailure.tsx';
import { addSymptom, useSymptomMade, useSymptoms } from './client.ts';
import { defaultSymptomSettings } from './records.ts';
import look from './symptoms.module.css';

/** Adds a symptom after all the others. */
export function NewSymptomForm() {
  const [typed, setTyped] = useState('');
  const symptoms = useSymptoms();
  const adding = useHealthMutation(
    async (name: string) => {
      const others = symptoms.data ?? (await symptoms.refetch()).data ?? [];
      const order = others.length ? Math.max(...others.map((other) => other.order)) + 1 : 0;
      return addSymptom({ ...defaultSymptomSettings, name, order, archived: false });
    },
    {
      madeIn: useSymptomMade(),
      onSaved: (name) => setTyped((text) => (text.trim() === name ? '' : text)),
    },
  );
  const name = typed.trim();
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (name && !adding.isPending) adding.mutate(name);
  };
  return (
    <form className={look.stack} onSubmit={submit}>
      <div className={look.boxAndButton}>
        <TextInput
          size="sm"
          aria-label="New symptom"
          placeholder="New symptom"
          maxLength={120}
          value={typed}
          onChange={setTyped}
        />
        <Button type="submit" size="sm" disabled={!name} busy={adding.isPending}>
          Add
        </Button>
      </div>
      <SaveFailure write={adding} />
    </form>
  );
}
