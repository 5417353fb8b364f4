/*
 * Asks for the current and the new password and has the password changed. A submit checks the
 * draft here first and sends it only if no problem is found. The messages come from one source at
 * a time: the failure of the request if there is one, otherwise the problems found here. Both have
 * the same shape, so the fields needn't know which it is.
 */
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useSignInSessionsQuery } from '#/api/iam.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { PasswordInput } from '#/ui/kit/PasswordInput.tsx';
import { signUpSchema } from '../../signIn/signInRules.ts';
import { useChangePassword } from '../client.ts';
import { type PasswordErrors, passwordChangeErrors } from './changeErrors.ts';

/**
 * Its keys are also the names that `field` accepts.
 */
const empty = { current: '', next: '', repeated: '' };

/** Open while it is mounted. */
export function ChangePasswordDialog({ onClose }: { onClose: () => void }) {
  const [draft, setDraft] = useState(empty);
  const [problems, setProblems] = useState<PasswordErrors>({});
  const save = useChangePassword();
  const failure = useFailureText(save, "Couldn't change your password. Try again.");
  const errors = failure ? passwordChangeErrors(save.error, failure) : problems;

  const submit = () => {
    const found = problemsOf(draft);
    setProblems(found);
    // `errors` prefers a failure to `problems`. Without the reset, the failure of the last attempt
    // would hide what has just been found.
    save.reset();
    if (Object.keys(found).length > 0) return;
    save.mutate({ current_password: draft.current, new_password: draft.next }, onClose);
  };
  const close = () => {
    save.reset();
    onClose();
  };
  // A function that returns elements, not a component: a component defined here would be a new
  // type at each render, and its input would lose the focus with each letter.
  const field = (name: keyof typeof empty, label: string, autoComplete: string) => (
    <FormField label={label} error={errors[name]}>
      <PasswordInput
        autoComplete={autoComplete}
        className={forms.textControl}
        aria-invalid={Boolean(errors[name])}
        value={draft[name]}
        onChange={(event) => setDraft({ ...draft, [name]: event.target.value })}
      />
    </FormField>
  );

  return (
    <FormDialog
      open
      title="Change password"
      description="At least 8 characters, with a lowercase letter and a number."
      submitLabel="Change password"
      pending={save}
      error={errors.form}
      onSubmit={submit}
      onClose={close}
    >
      {field('current', 'Current password', 'current-password')}
      {field('next', 'New password', 'new-password')}
      {field('repeated', 'Repeat new password', 'new-password')}
      <SignOutWarning />
    </FormDialog>
  );
}

function problemsOf({ current, next, repeated }: typeof empty): PasswordErrors {
  // The same rules as for signing up. Of several broken ones, only the first is reported.
  const broken = signUpSchema.shape.password.safeParse(next).error?.issues[0]?.message;
  // Spreading a falsy value adds no key, so a draft without problems gives an empty object, which
  // `submit` relies on. The repetition is compared only when the new password itself is valid.
  return {
    ...(!current && { current: 'Enter your current password' }),
    ...(broken && { next: broken }),
    ...(!broken && next !== repeated && { repeated: 'The passwords do not match' }),
  };
}

function SignOutWarning() {
  const sessions = useSignInSessionsQuery().data?.data ?? [];
  // Zero also while the sessions are loading, so the text for zero doesn't claim that there are no
  // other devices. Three sessions, one of them current, give "Your other 2 devices".
  const others = sessions.filter(({ current }) => !current).length;
  const subject =
    others > 1
      ? `Your other ${others} devices`
      : others === 1
        ? 'Your other device'
        : 'Any other device signed in to your account';
  return <Notice tone="warning">{subject} will be signed out. This device stays signed in.</Notice>;
}
