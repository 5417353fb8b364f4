/*
 * Lists the kept corrections and has a form for adding one. The draft lives in `useForm`, which
 * the saving hook also receives, while each row owns the mutation that removes it. A failure is
 * therefore shown beside the form or the row it belongs to.
 */
import { type FormEvent, useRef } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useKeepCorrection, useRemoveCorrection } from '../client.ts';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import type { JobsProfile } from '../records.ts';
import { formatShortDate } from '../texts.ts';
import styles from './LookingFor.module.css';

export function CorrectionsPanel({ corrections }: Pick<JobsProfile, 'corrections'>) {
  // The form stays open after a correction is kept, and the day is carried over, so several things
  // said on one date can be entered in a row.
  const form = useForm(
    { text: '', day: toIsoDate() },
    { keptAs: 'new correction', staysOpen: true, nextKeeps: ['day'] },
  );
  const { text, day } = form.draft;
  const { change } = form;
  const box = useRef<HTMLInputElement>(null);
  // Nothing in this component clears the draft after a save; that is left to the hook, which gets
  // the form for it.
  const keep = useKeepCorrection({ form });
  // Without `preventDefault` the browser would submit the form itself and reload the page.
  const submit = (event: FormEvent) => {
    event.preventDefault();
    // `required` accepts a text made of spaces, so the trimmed text is what counts: '  ' becomes
    // empty and nothing is sent.
    if (!text.trim()) return;
    // The button gets disabled when the text is cleared, and the next one in focus order removes an entry.
    box.current?.focus();
    keep.mutate({ text: text.trim(), said_on: day });
  };
  return (
    <Panel name="Corrections">
      <p className={styles.hint}>
        What you tell Ostrel about yourself stays with later judgements.
      </p>
      <ul className={styles.entries}>
        {corrections.map((correction) => (
          <CorrectionRow key={correction.uuid} {...correction} />
        ))}
      </ul>
      <form className={styles.addCorrection} onSubmit={submit}>
        <TextInput
          ref={box}
          label="Add a correction"
          required
          value={text}
          onChange={(typed) => change({ text: typed })}
        />
        <DateInput
          label="Said on"
          required
          value={day}
          onChange={(said) => change({ day: said })}
        />
        <div className={styles.buttons}>
          <Button type="submit" variant="secondary" disabled={!text.trim()}>
            Keep correction
          </Button>
          <CancelButton form={form} />
        </div>
      </form>
      <SaveFailureLine saving={keep}>Could not keep this correction. Try again.</SaveFailureLine>
    </Panel>
  );
}

/**
 * The hook is called once per row, so a busy button and a failure concern this correction alone.
 */
function CorrectionRow({ uuid, text, said_on }: JobsProfile['corrections'][number]) {
  const remove = useRemoveCorrection(uuid);
  // While `isUnsaved` holds for its uuid, the row is inert: its remove button can be neither
  // pressed nor focused.
  return (
    <li className={styles.correction} inert={isUnsaved(uuid)}>
      <p>{text}</p>
      <div className={look.spread}>
        <span className={look.subtle}>{formatShortDate(said_on)}</span>
        <Button variant="ghost" size="sm" busy={remove} onClick={() => remove.mutate()}>
          Remove correction
        </Button>
      </div>
      <SaveFailureLine saving={remove}>
        Could not remove this correction. Try again.
      </SaveFailureLine>
    </li>
  );
}
