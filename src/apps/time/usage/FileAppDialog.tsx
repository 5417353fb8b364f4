import { useId } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { pickableCategories, type TimeCategoryIndex } from '../categories.ts';
import { useFileApp } from '../client.ts';
import { appDisplayName, type RecordedApp } from '../records.ts';

/** Creates a rule that puts an app into a category, which can be a new one. */
export function FileAppDialog({
  app,
  index,
  onClose,
}: {
  app: RecordedApp;
  index: TimeCategoryIndex;
  onClose: () => void;
}) {
  const form = useForm({ path: '' }, { keptAs: `category of ${app.app_id}` });
  const { path } = form.draft;
  const suggestions = useId();
  const file = useFileApp({ form });
  return (
    <FormDialog
      open
      title={`File ${appDisplayName(app)}`}
      description="All of this app's time goes under the category, past days included. You can change it later in Rules."
      submitLabel="File"
      canSubmit={path.trim() !== ''}
      saving={file}
      failed="Could not file the app."
      onSubmit={() => file.mutate({ app_id: app.app_id, path: path.trim() }, onClose)}
      onClose={onClose}
    >
      <FormField
        label="Category"
        hint="Pick one or type a new name. “Work › Ostrel” makes an activity inside Work."
      >
        <TextInput
          value={path}
          onChange={(typed) => form.change({ path: typed })}
          autoComplete="off"
          list={suggestions}
        />
      </FormField>
      <datalist id={suggestions}>
        {pickableCategories(index).map((category) => (
          <option key={category.id} value={category.path} />
        ))}
      </datalist>
    </FormDialog>
  );
}
