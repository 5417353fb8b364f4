/*
 * Shows the dialog that adds or changes a rule, filled from an existing rule, an unsorted item or
 * nothing. The form edits a draft of plain strings, and `bodyOf` converts it into the body that is
 * both validated and saved. Validation runs on each render, but its message waits for the first
 * attempt to submit.
 */
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import type { TimeCategoryIndex } from '../categories.ts';
import { useSaveRule } from '../client.ts';
import type { RuleBody, TimeRule, UnsortedItem } from '../records.ts';
import { TimeCategorySelect } from '../TimeCategorySelect.tsx';
import { validateRule } from './rules.ts';

/** A rule to change, an unsorted item to create a rule for, or neither for an empty new rule. */
export interface RuleEditing {
  rule?: TimeRule | undefined;
  item?: UnsortedItem;
}

const actions = [
  { value: 'category', label: 'File under a category' },
  { value: 'ignore', label: 'Ignore' },
] as const;

export function TimeRuleEditor({
  index,
  rule,
  item,
  onClose,
}: RuleEditing & { index: TimeCategoryIndex; onClose: () => void }) {
  // An existing rule wins over an item. An item fills in just the app id: its title appears as a
  // hint, so the new rule covers the whole app unless the user narrows it. New rules pass a
  // `keptAs` name made of app id and title, which keeps the drafts of different items apart;
  // changes to an existing rule pass none.
  const form = useForm(
    {
      app: (rule ?? item)?.app_id ?? '',
      title: rule?.title_contains ?? '',
      action: rule?.action ?? 'category',
      category: rule?.category_id ?? '',
    },
    rule ? {} : { keptAs: `rule for ${item?.app_id}, ${item?.title}` },
  );
  const { draft, change } = form;
  // Becomes true at the first submit and stays so, after which the message follows the draft as it
  // is typed.
  const [tried, setTried] = useState(false);
  const save = useSaveRule(rule, { form });
  const files = draft.action === 'category';
  const body = bodyOf(draft);
  const problem = validateRule(body);
  return (
    <FormDialog
      open
      title={rule ? 'Edit rule' : 'Add rule'}
      description="Desktop time that matches goes under the category, or is left out when ignored. The first matching rule wins."
      submitLabel={rule ? 'Save' : 'Add rule'}
      saving={save}
      failed="Could not save the rule."
      error={tried ? problem : null}
      onSubmit={() => {
        setTried(true);
        // An invalid draft is not sent, and the reset clears the outcome of an earlier save. Both
        // bodies go through `bodyOf`, so added spaces around a text do not look like a change.
        if (problem) save.reset();
        else save.mutate({ from: bodyOf(form.from), to: body }, onClose);
      }}
      onClose={onClose}
    >
      <FormField label="App id" hint="Exact match, such as org.gnome.Terminal.">
        <TextInput value={draft.app} onChange={(app) => change({ app })} />
      </FormField>
      <FormField
        label="Title contains"
        hint={item?.title ? `Window title: “${item.title}”` : 'Any part of the window title.'}
      >
        <TextInput value={draft.title} onChange={(title) => change({ title })} />
      </FormField>
      <FormField label="Then">
        <Select options={actions} value={draft.action} onChange={(action) => change({ action })} />
      </FormField>
      {files && (
        <FormField label="Category">
          <TimeCategorySelect
            index={index}
            value={draft.category}
            onChange={(category) => change({ category })}
          />
        </FormField>
      )}
    </FormDialog>
  );
}

/**
 * Holds strings, not nulls, because the inputs need a value even when empty.
 */
interface RuleDraft {
  app: string;
  title: string;
  action: RuleBody['action'];
  category: string;
}

/**
 * Blank or space-only text becomes null. The draft keeps its category while the action is
 * `ignore`, and it is dropped only here, so switching back restores the choice.
 */
const bodyOf = ({ app, title, action, category }: RuleDraft): RuleBody => ({
  app_id: app.trim() || null,
  title_contains: title.trim() || null,
  action,
  category_id: action === 'category' ? category : null,
});
