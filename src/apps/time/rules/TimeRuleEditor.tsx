import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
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
  const { draft, change, forget } = useDraft(
    {
      app: (rule ?? item)?.app_id ?? '',
      title: rule?.title_contains ?? '',
      action: rule?.action ?? 'category',
      category: rule?.category_id ?? '',
    },
    `time-rule:${rule?.id ?? item?.app_id ?? 'new'}`,
  );
  const [tried, setTried] = useState(false);
  const save = useSaveRule(rule, () => {
    forget();
    onClose();
  });
  const files = draft.action === 'category';
  const body: RuleBody = {
    app_id: draft.app.trim() || null,
    title_contains: draft.title.trim() || null,
    action: draft.action,
    category_id: files ? draft.category : null,
  };
  const problem = validateRule(body);
  return (
    <FormDialog
      open
      title={rule ? 'Edit rule' : 'Add rule'}
      description="Desktop time that matches goes under the category, or is left out when ignored. The first matching rule wins."
      submitLabel={rule ? 'Save' : 'Add rule'}
      write={save}
      failed="Could not save the rule."
      error={tried ? problem : null}
      onSubmit={() => {
        setTried(true);
        if (problem) save.reset();
        else save.mutate(body);
      }}
      onCancel={forget}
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
