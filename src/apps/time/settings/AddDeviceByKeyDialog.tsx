/*
 * Adds a recorder by name and then shows its key, as two steps of one dialog. The first step sends
 * the trimmed name; the result lands in `added`, and that state alone switches the dialog to the
 * second step, where the key can be copied. Closing from either step goes through the caller's
 * `onClose`, which must unmount the dialog for the key to be dropped.
 */
import { useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { type DeviceWithKey, useAddDevice } from '../client.ts';
import styles from '../time.module.css';

/** Creates a key for manual setup. The key is kept only in this dialog's state. */
export function AddDeviceByKeyDialog({ onClose }: { onClose: () => void }) {
  const form = useForm({ name: '' }, { keptAs: 'new recorder' });
  const { name } = form.draft;
  // Undefined until the device has been created. There is no way back to the name step, so one
  // opening of the dialog creates at most one key.
  const [added, setAdded] = useState<DeviceWithKey>();
  const add = useAddDevice(setAdded, form);
  if (added) {
    return (
      <FormDialog
        open
        title={`Key for ${added.device.name}`}
        description="This key is shown only once. Copy it now; Ostrel keeps only a hash of it."
        submitLabel="Done"
        onSubmit={onClose}
        onClose={onClose}
      >
        <DeviceKey text={added.key} />
      </FormDialog>
    );
  }
  return (
    <FormDialog
      open
      title="Add a desktop recorder"
      description="Each computer that records window focus gets its own key."
      submitLabel="Create key"
      canSubmit={name.trim() !== ''}
      saving={add}
      failed="Could not add the device."
      onSubmit={() => add.mutate(name.trim())}
      onClose={onClose}
    >
      <FormField label="Name" hint="Such as Work laptop.">
        <TextInput value={name} onChange={(typed) => form.change({ name: typed })} maxLength={60} />
      </FormField>
    </FormDialog>
  );
}

function DeviceKey({ text }: { text: string }) {
  const { clipboard } = usePlatform();
  const [status, setStatus] = useState('');
  // Both outcomes end as status text, so a refused clipboard does not become an unhandled
  // rejection. The key stays on screen as plain text and can still be selected by hand.
  const copy = () =>
    clipboard.writeText(text).then(
      () => setStatus('Copied.'),
      () => setStatus('Copy failed; select the key instead.'),
    );
  return (
    <>
      <figure className={styles.code} aria-label="Device key">
        {text}
      </figure>
      <div className={styles.buttons}>
        <Button autoFocus variant="ghost" size="sm" onClick={copy}>
          Copy key
        </Button>
        <span role="status" className={styles.muted}>
          {status}
        </span>
      </div>
      <p className={styles.muted}>
        To record a computer, install the Ostrel desktop app on it and choose Record this computer.
        A key is only needed for a manual set-up.
      </p>
    </>
  );
}
