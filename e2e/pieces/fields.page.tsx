/*
 * Lays out the form fields with as little logic around them as the tests need. What a field
 * reports goes through `tell` into a log at the foot of the page, so a test can check both the
 * values and how often they came. Some fields take their new value at once, while the name keeps
 * its old one until the Answer button plays the part of a slow server. Other buttons take the name
 * field away or open a form with a date in it.
 */
import { useRef, useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { CommitOnBlurNumber } from '#/ui/fields/CommitOnBlurNumber.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { GestureSlider } from '#/ui/fields/GestureSlider.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useSlashKey } from '#/ui/fields/useSlashKey.ts';
import { useSliderGesture } from '#/ui/fields/useSliderGesture.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';

export default function FieldsPage() {
  const [log, setLog] = useState<string[]>([]);
  // Not changed when the field commits, only by Answer. Until then the field is still given the
  // old name.
  const [name, setName] = useState('Headache');
  const [limit, setLimit] = useState<number | null>(2.5);
  const [day, setDay] = useState('2026-03-09');
  const [amount, setAmount] = useState('');
  const searchBox = useRef<HTMLInputElement>(null);
  // The box is looked up when the key is pressed, not when the hook is called, because the ref is
  // still empty during the first render.
  useSlashKey(() => searchBox.current?.focus());
  const [every, setEvery] = useState(1);
  const [note, setNote] = useState('');
  // Null is a level nobody has set yet. The slider then gets 50 as its fallback, while the label
  // says 'not set'.
  const [level, setLevel] = useState<number | null>(null);
  const [shown, setShown] = useState(true);
  const [dated, setDated] = useState(false);
  const [due, setDue] = useState('');
  // Adds to the latest lines, so two reports before the next render are both kept. JSON shows the
  // type as well: a text comes out as name: "Migraine", a number as limit: 2.75.
  const tell = (what: string, value: unknown) => {
    setLog((lines) => [...lines, `${what}: ${JSON.stringify(value)}`]);
  };
  // One gesture serves both sliders below, the second of them disabled. The callback gets the
  // value to commit, while `gesture.value` feeds the label and already follows a drag before that.
  const gesture = useSliderGesture(level, (next) => {
    tell('level', next);
    setLevel(next);
  });

  // Answer takes the name from the last log line by splitting it at the quotes: name: "Migraine"
  // gives Migraine as the second part. It therefore has to be clicked while the name is the latest
  // report. An empty log, or a last line without quotes, gives an empty name.
  return (
    <main className={forms.formStack} style={{ maxWidth: 480, margin: '0 auto', padding: 24 }}>
      <h1>Fields</h1>
      {shown && (
        <FormField label="Name" hint="Saved when you leave the field.">
          <CommitOnBlurInput
            value={name}
            required
            maxLength={40}
            // The test decides when the answer comes.
            onCommit={(text) => tell('name', text)}
          />
        </FormField>
      )}
      <FormField label="Address" hint="Older records have line breaks, which a box does not show.">
        <CommitOnBlurInput
          value={'Harbour Street 4\nHamburg'}
          onCommit={(text) => tell('address', text)}
        />
      </FormField>
      <FormField label="Tablets in 7 days">
        <CommitOnBlurNumber
          value={limit}
          min={0.25}
          max={100}
          step={0.25}
          onCommit={(next) => {
            // Logged and taken over in one go, unlike the name, so the field is given the new
            // number straight away.
            tell('limit', next);
            setLimit(next);
          }}
        />
      </FormField>
      <div className={forms.formRow}>
        <FormField label="Day">
          <DateInput
            value={day}
            onChange={(next) => {
              tell('day', next);
              setDay(next);
            }}
          />
        </FormField>
        <FormField label="Amount">
          <NumberInput value={amount} onChange={setAmount} placeholder="0.00" />
        </FormField>
      </div>
      <FormField label={`How bad: ${gesture.value ?? 'not set'}`}>
        <GestureSlider gesture={gesture} fallback={50} />
      </FormField>
      <FormField label="Locked">
        <GestureSlider gesture={gesture} fallback={50} disabled />
      </FormField>
      <div className={forms.formActions}>
        <Button variant="ghost" onClick={() => setName(log.at(-1)?.split('"')[1] ?? '')}>
          Answer
        </Button>
        <Button variant="ghost" onClick={() => setDated(true)}>
          Plan
        </Button>
        <Button variant="ghost" onClick={() => setShown(false)}>
          Leave
        </Button>
      </div>
      <FormDialog
        open={dated}
        title="Plan it"
        submitLabel="Save"
        canSubmit={due !== ''}
        onSubmit={() => {
          // Typing a date only changes `due`. It is logged here, so the log shows what was
          // submitted and not each date on the way.
          tell('due', due);
          setDated(false);
        }}
        onClose={() => setDated(false)}
      >
        <FormField label="Due">
          <DateInput value={due} onChange={setDue} />
        </FormField>
      </FormDialog>
      <TextInput ref={searchBox} type="search" aria-label="Search" placeholder="Search" />
      <ChoiceButtons
        label="How often"
        options={[
          { value: 1, label: 'Every day' },
          { value: 2, label: 'Every 2 days' },
          { value: 0, label: 'Other', disabled: true },
        ]}
        value={every}
        onChange={setEvery}
      />
      <ChoiceButtons
        label="Show"
        hideLabel
        options={[
          { value: 'open', label: 'Open', count: 0 },
          { value: 'all', label: 'All', count: 12 },
        ]}
        value="all"
        onChange={(next) => tell('show', next)}
      />
      <FormField label="Note (optional)">
        <TextArea value={note} onChange={setNote} rows={2} maxLength={500} />
      </FormField>
      <output aria-label="Log">{log.join('\n')}</output>
    </main>
  );
}
