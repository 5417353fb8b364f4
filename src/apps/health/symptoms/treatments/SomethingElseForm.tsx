import { Plus } from 'lucide-react';
import { type FormEvent, useId, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useMedicines } from '../../medicines/client.ts';
import { WeeklyLimitStrip } from '../../medicines/WeeklyLimitStrip.tsx';
import type { Remedy, RemedyChoice } from '../../remedies/records.ts';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import look from '../symptoms.module.css';

export interface SomethingElseFormProps {
  remedies: readonly Remedy[];
  disabled: boolean;
  busy: boolean;
  onRecord: (choice: RemedyChoice, onRecorded: () => void) => void;
}

/** Records the typed text as a remedy of that name, else as a medicine, else as a new action. */
export function SomethingElseForm({ remedies, disabled, busy, onRecord }: SomethingElseFormProps) {
  const [typed, setTyped] = useState('');
  const medicines = useMedicines().data ?? [];
  const suggestionsId = useId();
  const text = typed.trim();
  const matches = (named: Pick<Remedy, 'name' | 'strength'>) =>
    nameWithStrength(named).toLowerCase() === text.toLowerCase();
  const remedy = remedies.find(matches);
  const medicine = medicines.find(matches);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!text || busy) return;
    const choice = remedy
      ? { remedy_uuid: remedy.uuid }
      : medicine
        ? { medicine_uuid: medicine.uuid }
        : { action: text };
    onRecord(choice, () => setTyped((now) => (now === typed ? '' : now)));
  };

  return (
    <form className={look.stack} onSubmit={submit}>
      <div className={look.boxAndButton}>
        <TextInput
          size="sm"
          aria-label="Something else"
          placeholder="Something else"
          maxLength={120}
          list={suggestionsId}
          disabled={disabled}
          value={typed}
          onChange={setTyped}
        />
        <Button
          type="submit"
          size="sm"
          variant="ghost"
          aria-label="Add something else"
          disabled={disabled || !text}
          busy={busy}
        >
          <Plus size={16} aria-hidden="true" />
        </Button>
      </div>
      <datalist id={suggestionsId}>
        {[...new Set([...remedies, ...medicines].map(nameWithStrength))].map((name) => (
          <option key={name} value={name} />
        ))}
      </datalist>
      {medicine && <WeeklyLimitStrip medicine={medicine} />}
    </form>
  );
}
