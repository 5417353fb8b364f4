/*
 * Matches the typed text against known names on each render and lets that match decide what
 * submitting records. The draft's text is trimmed, then compared with the remedies and with the
 * medicines, and `submit` sends the id it found or the text itself. The suggestions are built with
 * the same `nameWithStrength` that the comparison uses, so picking one gives an exact match. The
 * medicine's match also shows its weekly limit while the form is still being filled in.
 */
import { Plus } from 'lucide-react';
import { type FormEvent, useId } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { useMedicines } from '../../medicines/client.ts';
import { WeeklyLimitStrip } from '../../medicines/WeeklyLimitStrip.tsx';
import type { Episode, Symptom } from '../../records.ts';
import { useRecordUse } from '../../remedies/client.ts';
import type { NewRemedyUse, Remedy } from '../../remedies/records.ts';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import look from '../symptoms.module.css';

export interface SomethingElseFormProps {
  symptom: Symptom;
  episode: Episode;
  remedies: readonly Remedy[];
  /** That episode, and the time. */
  ofEpisode: () => Pick<NewRemedyUse, 'episode_uuid' | 'used_at'>;
}

/** Records the typed text as a remedy of that name, else as a medicine, else as a new action. */
export function SomethingElseForm({
  symptom,
  episode,
  remedies,
  ofEpisode,
}: SomethingElseFormProps) {
  // The key holds the episode's uuid, so text typed for one episode doesn't turn up in the form of
  // another.
  const form = useForm({ typed: '' }, { keptAs: `taken in ${episode.uuid}`, staysOpen: true });
  const recording = useRecordUse(symptom.uuid, { form });
  const { typed } = form.draft;
  const medicines = useMedicines().data ?? [];
  const suggestionsId = useId();
  // Spaces alone count as no text: they leave the button disabled and stop `submit`.
  const text = typed.trim();
  // Compares the whole text, strength included, but not its case: "TEA" finds "Tea", while "te"
  // finds nothing.
  const matches = (named: Pick<Remedy, 'name' | 'strength'>) =>
    nameWithStrength(named).toLowerCase() === text.toLowerCase();
  // One that is on its way has no id that the server knows: it finds it by its name.
  const remedy = remedies.find((one) => !isUnsaved(one.uuid) && matches(one));
  // Looked up even when a remedy matches, because the weekly limit below depends on it; `submit`
  // still prefers the remedy.
  const medicine = medicines.find(matches);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    // Empty text matches nothing, so it would otherwise be sent as an action without a name.
    if (!text) return;
    const choice = remedy
      ? { remedy_uuid: remedy.uuid }
      : medicine
        ? { medicine_uuid: medicine.uuid }
        : { action: text };
    // `ofEpisode` is called here and not while rendering, so the time is the one it gives on
    // submitting.
    recording.mutate({ ...choice, ...ofEpisode() });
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
          disabled={symptom.archived}
          value={typed}
          onChange={(typed) => form.change({ typed })}
        />
        <Button
          type="submit"
          size="sm"
          variant="ghost"
          aria-label="Add something else"
          disabled={symptom.archived || !text}
        >
          <Plus size={16} aria-hidden="true" />
        </Button>
        <CancelButton form={form} size="sm" />
      </div>
      <datalist id={suggestionsId}>
        {[...new Set([...remedies, ...medicines].map(nameWithStrength))].map((name) => (
          <option key={name} value={name} />
        ))}
      </datalist>
      {medicine && <WeeklyLimitStrip medicine={medicine} />}
      <HealthSaveFailure saving={recording} />
    </form>
  );
}
