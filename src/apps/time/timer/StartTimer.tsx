import { Play } from 'lucide-react';
import { type FormEvent, useEffect, useEffectEvent, useState } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { lazyScreen, useIsHere } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { buildCategoryIndex, pickableCategories, type TimeCategoryIndex } from '../categories.ts';
import { useRunningEntry, useStartTimer, useTimeCategories } from '../client.ts';
import type { TimeCategory } from '../records.ts';
import { TimeCategorySelect } from '../TimeCategorySelect.tsx';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import timer from './timer.module.css';

const TimeCategoryEditor = lazyScreen(
  async () => (await import('../settings/TimeCategoryEditor.tsx')).TimeCategoryEditor,
);

/** Visible only while it is known that no timer is running. Until then, its space is reserved. */
export function StartTimerButton({ onPress }: { onPress: () => void }) {
  const { data, isError, isPending } = useRunningEntry();
  if (data) return null;
  return (
    <Button
      variant="ghost"
      size="sm"
      className={isPending || isError ? timer.hidden : undefined}
      onClick={onPress}
    >
      <Play size={14} />
      Start a timer
    </Button>
  );
}

export function StartTimerSection({ onDone }: { onDone: () => void }) {
  const { read, index } = useTimeCategories();
  return (
    <section aria-label="Timer" className={timer.start}>
      <TimeLoaded read={read} what="categories">
        {() => <StartTimerForm known={index} onDone={onDone} />}
      </TimeLoaded>
      {!read.data && (
        <div>
          <Button variant="ghost" onClick={onDone}>
            Cancel
          </Button>
        </div>
      )}
    </section>
  );
}

function StartTimerForm({ known, onDone }: { known: TimeCategoryIndex; onDone: () => void }) {
  const form = useForm({ category: '', note: '' }, { keptAs: 'new timer' });
  const { draft, change } = form;
  const [creating, setCreating] = useState(false);
  const [created, setCreated] = useState<TimeCategory>();
  const canCreate = useIsHere(TimeCategoryEditor);
  const start = useStartTimer({ form });
  const runningId = useRunningEntry().data?.id;
  // If another timer prevented the start, that failure is cleared when the other timer stops.
  const timerStopped = useEffectEvent(start.reset);
  useEffect(() => {
    if (!runningId) timerStopped();
  }, [runningId]);
  const index =
    created && !known.byId.has(created.id)
      ? buildCategoryIndex([...known.byId.values(), created])
      : known;
  const choices = pickableCategories(index);
  const chosen = choices.some(({ id }) => id === draft.category) ? draft.category : '';

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (chosen) start.mutate({ category_id: chosen, note: draft.note.trim() }, onDone);
  };
  return (
    <>
      <form aria-label="Start a timer" className={styles.tight} onSubmit={submit}>
        <SaveFailure saving={start}>Could not start the timer.</SaveFailure>
        <div className={styles.pair}>
          {choices.length ? (
            <FormField label="Category">
              <TimeCategorySelect
                autoFocus
                index={index}
                value={chosen}
                onChange={(category) => change({ category })}
              />
            </FormField>
          ) : (
            <div className={styles.buttons}>
              <span className={styles.muted}>A timer needs a category.</span>
              <Button variant="secondary" disabled={!canCreate} onClick={() => setCreating(true)}>
                Create category
              </Button>
            </div>
          )}
          <FormField label="Note (optional)">
            <TextInput value={draft.note} onChange={(note) => change({ note })} maxLength={500} />
          </FormField>
        </div>
        <div className={classes(styles.buttons, styles.end)}>
          <CancelButton form={form} onClose={onDone} />
          <Button type="submit" disabled={!chosen} loading={start}>
            Start
          </Button>
        </div>
      </form>
      {creating && (
        <OverPage onClose={() => setCreating(false)}>
          <TimeCategoryEditor
            editing={{ kind: 'create', areaCount: known.areas.length }}
            onSaved={(category) => {
              setCreated(category);
              change({ category: category.id });
            }}
            onClose={() => setCreating(false)}
          />
        </OverPage>
      )}
    </>
  );
}
