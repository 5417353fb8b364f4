/*
 * Offers three ways to begin a recipe: importing a link, pasting notes or writing it by hand. The
 * first two share one form and one `start` function, which sends the current text to
 * `importRecipe` and hands the result to `onImported`; the third just calls `onBlank`. A link
 * given by the caller is imported on the first display without a click. After a failure the picker
 * stays, with its text and a message.
 */
import { Link2, NotebookText, PenLine } from 'lucide-react';
import { type FormEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { importRecipe } from '../recipes/client.ts';
import type { ImportedRecipe } from '../recipes/records.ts';
import styles from './recipeEditor.module.css';

export interface RecipeSourcePickerProps {
  /** Imported immediately, unless it is empty. */
  linkToImport: string;
  onBlank: () => void;
  /**
   * `readFrom` is the trimmed link, or the words “your notes” for pasted text.
   */
  onImported: (recipe: ImportedRecipe, readFrom: string) => void;
}

const recipeStartOptions = (
  [
    ['link', Link2, 'Import a link'],
    ['notes', NotebookText, 'Paste notes'],
    ['blank', PenLine, 'Write it myself'],
  ] as const
).map(([value, Icon, label]) => ({
  value,
  label: (
    <>
      <Icon className={styles.startIcon} size={16} aria-hidden="true" />
      {label}
    </>
  ),
}));

const unreadable = {
  link: 'This page could not be read as a recipe.',
  notes: 'These notes could not be turned into a recipe.',
};

export function RecipeSourcePicker({ linkToImport, onBlank, onImported }: RecipeSourcePickerProps) {
  // Link and notes are separate fields, so switching between the two ways loses neither text.
  const form = useForm(
    { mode: 'link' as 'link' | 'notes', link: linkToImport, notes: '' },
    { keptAs: `recipe source ${linkToImport}` },
  );
  const { change, discard } = form;
  const { mode, link, notes } = form.draft;
  // True once a way was chosen by hand. The field that then appears takes the focus, while the one
  // shown at first leaves it where it is.
  const [isChosen, setChosen] = useState(false);
  const [busy, setBusy] = useState(false);
  const isShown = useIsShown();
  const [failure, setFailure] = useState<string>();
  // Looks just at the text of the current way: pasted notes don't enable the import of an empty
  // link.
  const isBlank = (mode === 'link' ? link : notes).trim() === '';

  // Serves as the submit handler and is also called without an event when the import starts by
  // itself.
  const start = async (event?: FormEvent) => {
    event?.preventDefault();
    // A second submit during an import would otherwise send another request.
    if (busy || isBlank) return;
    setBusy(true);
    setFailure(undefined);
    const url = link.trim();
    try {
      const recipe = await importRecipe(mode === 'link' ? { url } : { text: notes });
      // Whoever has left meanwhile may be writing one by hand.
      if (!isShown.current) return;
      // Discarded only after a successful import, so that a refused link or text can still be
      // corrected.
      discard();
      onImported(recipe, mode === 'link' ? url : 'your notes');
    } catch (error) {
      setFailure(errorText(error, unreadable[mode]));
    }
    // Reached after a failure too, which makes another try possible.
    setBusy(false);
  };

  // A ref outlives a repeated run of the effect, such as the one React's strict mode adds in
  // development, so the import isn't sent twice.
  const hasStarted = useRef(false);
  // Calls the `start` of the latest render without being a dependency. `start` is a new function
  // on each render, so listing it would run the effect each time.
  const startByItself = useEffectEvent(start);
  useEffect(() => {
    if (!hasStarted.current && linkToImport) startByItself();
    hasStarted.current = true;
  }, [linkToImport]);

  return (
    <SectionCard title="Start from" label="Start from">
      <ChoiceButtons
        label="Start from"
        hideLabel
        options={recipeStartOptions}
        value={mode}
        disabled={busy}
        onChange={(chosen) => {
          // Returns before the change, because `mode` knows just `link` and `notes`.
          if (chosen === 'blank') return onBlank();
          change({ mode: chosen });
          setChosen(true);
        }}
      />
      <form className={forms.formStack} noValidate onSubmit={start}>
        {mode === 'link' ? (
          <FormField
            label="Recipe page link"
            hint="A public https page that publishes recipe data, as most recipe sites do."
          >
            <TextInput
              autoFocus={isChosen}
              type="url"
              placeholder="https://"
              value={link}
              onChange={(typed) => change({ link: typed })}
            />
          </FormField>
        ) : (
          <FormField
            label="Paste recipe notes"
            hint="The first line becomes the name. You check everything before saving."
          >
            <TextArea
              autoFocus={isChosen}
              rows={6}
              value={notes}
              onChange={(typed) => change({ notes: typed })}
            />
          </FormField>
        )}
        <div className={forms.formActions}>
          <Button type="submit" disabled={isBlank} loading={busy}>
            {mode === 'link' ? 'Import' : 'Review pasted notes'}
          </Button>
          {!busy && <CancelButton form={form} />}
        </div>
      </form>
      {failure && <Notice tone="error">{failure}</Notice>}
    </SectionCard>
  );
}
