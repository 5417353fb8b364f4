/*
 * Lays out the whole recipe form, for new and stored recipes alike, and saves it. The draft lives
 * in the `form` that the caller passes in, so the fields read from `form.draft` and write through
 * `form.change`. Submitting first looks for a problem in the draft; if there is one, its message
 * is scrolled to and nothing is sent. Otherwise the draft goes to the save together with the
 * values it started from, and `leave` navigates away.
 */
import { type FormEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { useNavigate } from 'react-router';
import { useFailureText } from '#/api/failureView.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import type { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { bringOnView, takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { PinnedFooter } from '#/ui/page/PinnedFooter.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { recipePage } from '../recipes/records.ts';
import { IngredientLinesEditor } from './IngredientLinesEditor.tsx';
import styles from './recipeEditor.module.css';
import { type RecipeForm, recipeFormProblem } from './recipeForm.ts';
import { useSaveRecipe } from './saveRecipe.ts';

export interface RecipeEditorProps {
  form: ReturnType<typeof useForm<RecipeForm>>;
  /** Undefined for a new recipe. */
  recipeId?: string;
  /** The path that "Cancel" leads to. */
  back: string;
}

/**
 * Has a text for each result of `recipeFormProblem` except `name`, which is reported at its own
 * field. A new kind of problem needs an entry here.
 */
const lineProblems = {
  amount: 'Open each ingredient marked “Add amount” and enter an amount greater than zero.',
  duplicate: 'Each catalog ingredient can be used once. Combine the amounts into one line.',
};

export function RecipeEditor({ form, recipeId, back }: RecipeEditorProps) {
  const navigate = useNavigate();
  const { draft, from, change } = form;
  // Keeps the answer from the first render. Computed anew each time, it would turn false with the
  // first typed letter and change the name field's ref in the middle of typing.
  const [isBlank] = useState(draft.name === '');
  // Messages wait for the first attempt to save, so that an untouched form doesn't open with
  // errors.
  const [tried, setTried] = useState(false);
  const saving = useSaveRecipe(recipeId, { form });
  // With an id it leads to that recipe's page, without one to `back`. Replacing the history entry
  // keeps the browser's back button from returning to the finished editor.
  const leave = (id?: string) => navigate(id ? recipePage(id) : back, { replace: true });
  const failure = useFailureText(saving, 'The recipe could not be saved. Try again.');
  // Worked out again on each render after the first attempt, so a message goes as soon as its
  // cause is corrected and the next one takes its place. With an empty name and a line without an
  // amount, the name is reported first and the amount once a name is typed.
  const problem = tried ? recipeFormProblem(draft) : null;
  // Supplies the value and change handler of a text field, to be spread into its input. The
  // ingredients are excluded because they are an array of lines and not text.
  const field = (name: Exclude<keyof RecipeForm, 'ingredients'>) => ({
    value: draft[name],
    onChange: (typed: string) => change({ [name]: typed }),
  });

  const submit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    // Draws the messages right now. With an ordinary state update, the search for an alert below
    // would run before the first attempt's message is in the document.
    flushSync(() => setTried(true));
    // Checked afresh, since `problem` still has its value from the render that created this
    // handler: on the first attempt that is null, even for an empty name.
    if (recipeFormProblem(draft)) {
      bringOnView(event.currentTarget.querySelector('[role=alert]'));
      return;
    }
    // Both states are passed on, so that the save can tell what was changed from what was merely
    // loaded.
    saving.mutate({ from, to: draft }, leave);
  };

  return (
    <form className={forms.formStack} noValidate onSubmit={submit}>
      <SectionCard title="Basics" label="Basics">
        <FormField
          label="Recipe name"
          error={problem === 'name' ? 'Give the recipe a name.' : undefined}
        >
          <TextInput
            ref={isBlank ? takeFreeFocus : undefined}
            placeholder="e.g. Spanakopita"
            error={problem === 'name'}
            {...field('name')}
          />
        </FormField>
        <div className={forms.formRow}>
          <FormField label="Creator" hint="Who it is by, to follow their recipes">
            <TextInput placeholder="e.g. Eleni Varda" {...field('creator')} />
          </FormField>
          <FormField label="Tags" hint="Separate with commas">
            <TextInput placeholder="e.g. vegetarian, quick" {...field('tags')} />
          </FormField>
        </div>
        <FormField label="Description">
          <TextArea rows={2} {...field('description')} />
        </FormField>
        <div className={styles.numbers}>
          <FormField label="Servings">
            <NumberInput whole {...field('servings')} />
          </FormField>
          <FormField label="Prep (minutes)">
            <NumberInput whole {...field('prep')} />
          </FormField>
          <FormField label="Cooking (minutes)">
            <NumberInput whole {...field('cook')} />
          </FormField>
        </div>
      </SectionCard>
      <SectionCard title="Ingredients" label="Ingredients">
        <IngredientLinesEditor
          lines={draft.ingredients}
          onChange={(ingredients) => change({ ingredients })}
        />
        {problem && problem !== 'name' && <Notice tone="error">{lineProblems[problem]}</Notice>}
      </SectionCard>
      <SectionCard title="Method" label="Method">
        <FormField label="Steps" hint="One step per line">
          <TextArea rows={8} {...field('method')} />
        </FormField>
      </SectionCard>
      <SectionCard title="Notes and source" label="Notes and source">
        <FormField label="Notes">
          <TextArea rows={3} placeholder="Tips, swaps, what to serve it with" {...field('notes')} />
        </FormField>
        <FormField label="Source link">
          <TextInput type="url" placeholder="https://" {...field('sourceUrl')} />
        </FormField>
      </SectionCard>
      <PinnedFooter failure={failure}>
        <Button
          type="submit"
          className={forms.last}
          loading={(saving.isSuccess && !form.hasMore()) || saving}
        >
          {recipeId ? 'Save changes' : 'Save recipe'}
        </Button>
        <CancelButton form={form} onClose={leave} />
      </PinnedFooter>
    </form>
  );
}
