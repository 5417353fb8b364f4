/*
 * Takes a new email address and the current password, and requests the confirmation link. Both
 * fields are checked here before anything is sent. When the request's callback runs, it discards
 * the draft and closes the form. A failed request shows its messages in place of those found here,
 * until the next attempt or Cancel resets it.
 */
import { type FormEvent, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { PasswordInput } from '#/ui/kit/PasswordInput.tsx';
import { signUpSchema } from '../../signIn/signInRules.ts';
import { useChangeEmail } from '../client.ts';
import styles from '../settingRows.module.css';
import { type EmailErrors, emailChangeErrors } from './changeErrors.ts';

interface EmailChangeFormProps {
  /**
   * Undefined if the account has no address yet: the form then speaks of adding one, not of
   * changing it.
   */
  currentAddress: string | undefined;
  onClose: () => void;
}

/** Requests a confirmation link for a new address, which applies once the link is opened. */
export function EmailChangeForm({ currentAddress, onClose }: EmailChangeFormProps) {
  const form = useForm({ address: '' }, { keptAs: 'new email address' });
  const { address } = form.draft;
  // Kept apart from `form`, so that the password is no part of the draft that is stored under
  // `keptAs`.
  const [password, setPassword] = useState('');
  const [problems, setProblems] = useState<EmailErrors>({});
  const save = useChangeEmail();
  const failure = useFailureText(save, "Couldn't send the link. Try again.");
  const errors = failure ? emailChangeErrors(save.error, failure) : problems;

  const send = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault();
    const found: EmailErrors = {};
    // Trimmed here and again in the request, so the address that is sent is the one that was
    // checked.
    if (!signUpSchema.shape.email.safeParse(address.trim()).success) {
      found.address = 'Enter a valid email address';
    }
    if (!password) found.password = 'Enter your current password';
    // Set even when nothing was found, which removes the messages of the last attempt.
    setProblems(found);
    // Stands before the return: a failure left from the last attempt would otherwise hide the new
    // problems, as `errors` prefers it.
    save.reset();
    if (found.address || found.password) return;
    save.mutate({ address: address.trim(), current_password: password }, () => {
      form.discard();
      onClose();
    });
  };
  // Leaves the draft alone: `CancelButton` receives the form itself besides this function.
  const cancel = () => {
    save.reset();
    onClose();
  };

  // `noValidate` turns off the browser's own check of the email field, which would hold back the
  // submit event, so `send` would never run and show its messages.
  return (
    <form
      noValidate
      aria-label={currentAddress ? 'Change email' : 'Add email'}
      className={classes(forms.formStack, styles.under)}
      onSubmit={send}
    >
      {errors.form && <Notice tone="error">{errors.form}</Notice>}
      <FormField label={currentAddress ? 'New email' : 'Email'} error={errors.address}>
        <input
          // biome-ignore lint/a11y/noAutofocus: the user has just opened the form.
          autoFocus
          type="email"
          autoComplete="email"
          placeholder="you@example.com"
          className={forms.textControl}
          aria-invalid={Boolean(errors.address)}
          value={address}
          onChange={(event) => form.change({ address: event.target.value })}
        />
      </FormField>
      <FormField label="Current password" error={errors.password}>
        <PasswordInput
          autoComplete="current-password"
          className={forms.textControl}
          aria-invalid={Boolean(errors.password)}
          value={password}
          onChange={(event) => setPassword(event.target.value)}
        />
      </FormField>
      <p className={styles.line}>
        {currentAddress
          ? `We'll send a link to the new address. You keep signing in with ${currentAddress} until you open it.`
          : "We'll send a link to confirm the address."}
      </p>
      <div className={forms.formActions}>
        <CancelButton form={form} onClose={cancel} />
        <Button type="submit" loading={save}>
          Send link
        </Button>
      </div>
    </form>
  );
}
