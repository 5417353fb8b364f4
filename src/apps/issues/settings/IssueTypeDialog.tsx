/*
 * Shows the form that creates an issue type, or edits the one it is given. The form hook holds the
 * draft, each field writes only its own part through `change`, and submitting sends the starting
 * values together with the draft. The badge is drawn from the draft, so it previews the name, icon
 * and color before anything is saved.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import look from '../issues.module.css';
import { IssueTypeBadge } from '../marks.tsx';
import type { IssueType } from '../records.ts';
import { type TypeBody, typeBody, useSaveType } from './client.ts';

export function IssueTypeDialog({ type, onClose }: { type?: IssueType; onClose: () => void }) {
  // The kept name contains the id, as in "issue type 7", so the drafts of two types, or of a new
  // one, are not mixed up.
  const form = useForm<TypeBody>(
    type ? typeBody(type) : { name: '', icon: 'icon:circle', color: 0, description_template: '' },
    type
      ? { keptAs: `issue type ${type.id}`, texts: ['description_template'] }
      : { keptAs: 'new issue type' },
  );
  const { draft, from, change } = form;
  // Only the trimmed name is checked and sent, while the input keeps the raw text so that spaces
  // can be typed. " Bug " is sent as "Bug", and a name of spaces alone cannot be submitted.
  const name = draft.name.trim();
  const saving = useSaveType(type, { form });
  // The icon field may report an icon or color as missing, and then the draft keeps its own. This
  // needs `??`, because color 0 is a real choice that `||` would throw away.
  return (
    <FormDialog
      open
      title={type ? 'Edit issue type' : 'New issue type'}
      submitLabel={type ? 'Save type' : 'Create type'}
      canSubmit={name !== ''}
      saving={saving}
      failed="Could not save this type."
      onSubmit={() => saving.mutate({ from, to: { ...draft, name } }, onClose)}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        label="Type name"
        maxLength={255}
        value={draft.name}
        onChange={(typed) => change({ name: typed })}
      />
      <IssueTypeBadge type={{ name: name || 'Your issue type', ui: draft }} />
      <IconField
        label="Icon & color"
        context="issues"
        fallback="icon:circle"
        allowNeutralColor={false}
        icon={draft.icon}
        color={draft.color}
        onChange={({ icon, color }) =>
          change({ icon: icon ?? draft.icon, color: color ?? draft.color })
        }
      />
      {draft.description_template && (
        <Button
          variant="ghost"
          size="sm"
          className={classes(look.start, forms.last)}
          onClick={() => change({ description_template: '' })}
        >
          Clear template
        </Button>
      )}
      <FormField
        label="Description template"
        hint={`New ${name && `${name} `}issues start with this text. Changing it never touches existing issues.`}
      >
        <TextArea
          rows={8}
          maxLength={20_000}
          placeholder="Leave empty to start new issues with a blank description"
          value={draft.description_template}
          onChange={(description_template) => change({ description_template })}
        />
      </FormField>
    </FormDialog>
  );
}
