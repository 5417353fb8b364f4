/*
 * Offers a button for starting a timer and the form that does it. The section loads the categories
 * first and mounts the form only when they are there. The form keeps its draft under a name,
 * checks the chosen category against those that can be picked now, and can open the category
 * editor on top of itself. `onDone` is called both after a start and on cancelling.
 */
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
import { pickableCategories, type TimeCategoryIndex } from '../categories.ts';
import { useRunningEntry, useStartTimer, useTimeCategories } from '../client.ts';
import { TimeCategorySelect } from '../TimeCategorySelect.tsx';
import { TimeLoaded } from '../TimeLoaded.tsx';
import styles from '../time.module.css';
import timer from './timer.module.css';

/**
 * Loaded on demand, since the form needs the editor only when there is no category to pick.
 */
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
  // This Cancel stands in for the one inside the form, which does not exist until the categories
  // are loaded. Without it, a slow or failed read would leave no way out of the section.
  return (
    <section aria-label="Timer" className={timer.start}>
      <TimeLoaded read={read} what="categories">
        {() => <StartTimerForm index={index} onDone={onDone} />}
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

function StartTimerForm({ index, onDone }: { index: TimeCategoryIndex; onDone: () => void }) {
  const form = useForm({ category: '', note: '' }, { keptAs: 'new timer' });
  const { draft, change } = form;
  const [creating, setCreating] = useState(false);
  // Keeps the create button disabled until the editor's code has arrived, so a press can open it
  // at once.
  const canCreate = useIsHere(TimeCategoryEditor);
  const start = useStartTimer({ form });
  const runningId = useRunningEntry().data?.id;
  // If another timer prevented the start, that failure is cleared when the other timer stops.
  const timerStopped = useEffectEvent(start.reset);
  // Runs when the running entry's id changes and once on mount. `timerStopped` is an effect event,
  // so it calls the latest `reset` without being a dependency; as a dependency, a changed `reset`
  // could rerun this and clear a failure that still holds.
  useEffect(() => {
    if (!runningId) timerStopped();
  }, [runningId]);
  const choices = pickableCategories(index);
  // A kept draft may name a category that can no longer be picked. It then counts as no choice:
  // the select is empty and Start is disabled. The draft itself is not changed, so a category
  // created in the editor becomes chosen as soon as the index contains it.
  const chosen = choices.some(({ id }) => id === draft.category) ? draft.category : '';

  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    if (chosen) start.mutate({ category_id: chosen, note: draft.note.trim() }, onDone);
  };
  // The editor is placed beside the form, not in it. React events bubble through the component
  // tree even out of a portal, so a submit inside the editor would otherwise also reach `submit`
  // here. Passing no `parent` makes the new category an area.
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
            editing={{ kind: 'create', areaCount: index.areas.length }}
            onSaved={({ id }) => change({ category: id })}
            onClose={() => setCreating(false)}
          />
        </OverPage>
      )}
    </>
  );
}
