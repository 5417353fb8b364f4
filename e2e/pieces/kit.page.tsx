/*
 * Sets out the general controls of the interface with small pieces of state, so that their
 * behaviour can be tested without an app around them. Some state is shared on purpose: two time
 * fields edit one time, and a tick in the menu and a checkbox edit one flag. The values are
 * printed as JSON. At the end, a text that saves itself is given a save that fails, and the
 * failure is shown outside the component that typed it.
 */
import { Film } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { useUnsaidFailures } from '#/api/failureView.ts';
import type { Edit } from '#/api/merging.ts';
import { factsOf } from '#/api/saves.ts';
import { useWork } from '#/api/useSave.ts';
import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { ClockTextInput } from '#/ui/fields/ClockTextInput.tsx';
import { DateTimeInput, TimeInput } from '#/ui/fields/DateInput.tsx';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { useAddressText } from '#/ui/frame/useAddressText.ts';
import { useLongPress } from '#/ui/gestures/useLongPress.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { ToggleChips } from '#/ui/kit/ChoiceButtons.tsx';
import forms from '#/ui/kit/forms.module.css';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MenuGroup, MenuTick } from '#/ui/kit/MenuTick.tsx';
import { Picture } from '#/ui/kit/Picture.tsx';
import { RowMenu } from '#/ui/kit/RowMenu.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Tabs } from '#/ui/kit/Tabs.tsx';

export default function KitPage() {
  // The search is kept in the address under `q`, which is why the link to `?q=harbour` changes the
  // box.
  const [search, setSearch] = useAddressText('q');
  // Positions in the list of weekday names: 0 is Monday, so the chip chosen at first is the fifth
  // one.
  const [days, setDays] = useState<number[]>([4]);
  const [ticked, setTicked] = useState(false);
  const [tab, setTab] = useState('review');
  const [review, setReview] = useState('');
  const [time, setTime] = useState('08:00');
  const [start, setStart] = useState('2026-03-09T14:05');
  // The button that the menu belongs to; null means that the menu is closed.
  const [row, setRow] = useState<HTMLElement | null>(null);
  // The dialog is kept outside the menu with a state of its own, so it can stay open after the
  // menu that opened it has gone.
  const [renaming, setRenaming] = useState(false);
  // A long press passes no event to its callback, so the button is found by its id. Lifting the
  // finger can still cause a click, and the button's `onClick` ignores it when `wasLongPress` says
  // so.
  const press = useLongPress(() => setRow(document.getElementById('row')), true);

  return (
    <main className={forms.formStack} style={{ maxWidth: 480, margin: '0 auto', padding: 24 }}>
      <h1>Kit</h1>
      <SearchBox label="Search titles" value={search} onChange={setSearch} />
      <Link to="?q=harbour">Harbour</Link>
      <Button
        id="row"
        variant="secondary"
        {...press.handlers}
        onClick={(event) => press.wasLongPress() || setRow(event.currentTarget)}
      >
        Flowers
      </Button>
      <RowMenu label="Actions for Flowers" row={row} onClose={() => setRow(null)}>
        <MenuItem onSelect={() => setRenaming(true)}>Rename</MenuItem>
        <MenuItem hint="Moving to the flat at the harbour in early spring" onSelect={() => {}}>
          Move to project
        </MenuItem>
        <MenuItem keepOpen hint={days.length} onSelect={() => setDays([])}>
          Clear days
        </MenuItem>
        <MenuGroup heading="Kind">
          <MenuTick checked={ticked} onChange={setTicked}>
            Warm-up
          </MenuTick>
        </MenuGroup>
      </RowMenu>
      <FormDialog
        open={renaming}
        title="Rename"
        submitLabel="Save"
        onSubmit={() => setRenaming(false)}
        onClose={() => setRenaming(false)}
      >
        <input aria-label="Title" />
      </FormDialog>
      <ToggleChips
        label="Weekdays"
        options={weekdayShortNames.map((label, value) => ({ value, label }))}
        values={days}
        onChange={setDays}
      />
      <Checkbox label="Keep audio" checked={ticked} onChange={setTicked} />
      <Tabs
        label="Title details"
        value={tab}
        onChange={setTab}
        tabs={[
          {
            value: 'review',
            label: 'Review',
            panel: (
              <GrowingTextArea
                aria-label="Your review"
                maxHeight={140}
                value={review}
                onChange={setReview}
              />
            ),
          },
          { value: 'history', label: 'History 2', panel: <DurationText minutes={65} /> },
        ]}
      />
      <div className={forms.formRow}>
        <TimeInput label="Time" value={time} onChange={setTime} />
        <ClockTextInput label="At (24-hour)" value={time} onChange={setTime} />
      </div>
      <DateTimeInput label="Start" value={start} onChange={setStart} />
      <Picture src="data:," alt="Cover" fallback={<Film size={32} />} />
      <SelfSavingNotes />
      <output aria-label="Values">{JSON.stringify({ days, time, start })}</output>
    </main>
  );
}

/**
 * Page Down moves on to the next record. As the record is the key, React discards the old Notes
 * with its unsaved text and mounts a new one, which is the moment the test is about. The list of
 * failures is rendered here, beside Notes, so it outlives the change and can show what went wrong
 * for the record just left.
 */
function SelfSavingNotes() {
  const [record, setRecord] = useState(1);
  const next = (key: string) => key === 'PageDown' && setRecord(record + 1);
  return (
    <>
      <Notes key={record} record={record} onKey={next} />
      <output aria-label="Failed saves">
        {useUnsaidFailures().map((save) => `${factsOf(save).message} ${save.state.error}`)}
      </output>
    </>
  );
}

function Notes({ record, onKey }: { record: number; onKey: (key: string) => void }) {
  // Every save is rejected, with the record and the text in the error. For "Call Ines" typed in
  // record 1 that gives "1: Call Ines", so a text saved to the wrong record would show a wrong
  // number.
  const saving = useWork(({ to }: Edit<string>) => Promise.reject(new Error(`${record}: ${to}`)), {
    changes: [],
    ifFailed: 'Could not save the notes.',
  });
  // The pause is far longer than a test takes, so a save seen there comes from leaving the text
  // and not from waiting.
  const notes = useSelfSaving(`Notes of ${record}`, saving, { pause: 600_000 });
  // The handlers are spread last, so an `onKeyDown` among them would replace the one given here
  // and Page Down would no longer change the record.
  return (
    <GrowingTextArea
      aria-label="Notes"
      value={notes.text}
      onChange={notes.change}
      onKeyDown={({ key }) => onKey(key)}
      {...notes.handlers}
    />
  );
}
