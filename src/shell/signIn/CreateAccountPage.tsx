/*
 * Asks for a new account and then tells the user to wait for approval. The form's data goes
 * through the sign-up rules to a mutation, whose state decides what is shown: the form, a failure
 * above its fields, or the waiting screen. No tokens are stored here, since a new account cannot
 * sign in yet.
 */
import { useMutation } from '@tanstack/react-query';
import { Link } from 'react-router';
import { ApiError, errorText } from '#/api/ApiError.ts';
import { passwordSignUp, type SignUp } from '#/api/iam.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { sayIfUnanswered } from '../unanswered.ts';
import frame from './SignInFrame.module.css';
import { SignInForm, SignInFrame } from './SignInFrame.tsx';
import { signUpSchema } from './signInRules.ts';
import { useCheckedForm } from './useCheckedForm.ts';

export function CreateAccountPage() {
  const signUp = useMutation({ mutationFn: requestAccount });
  // `SignInForm` focuses the first field marked invalid right after `submit`, so errors must be
  // set while that call runs, not later.
  const form = useCheckedForm(
    signUpSchema,
    { username: '', email: '', password: '' },
    signUp.mutate,
  );

  // Replaces the form in place, without a new address. The changed title makes `SignInFrame` move
  // the focus to its heading if the focus was lost with the form.
  if (signUp.isSuccess) {
    return (
      <SignInFrame
        title="Waiting for approval"
        line="Your account has been created. An admin must approve it before you can sign in."
      >
        <Link to="/login">Back to sign in</Link>
      </SignInFrame>
    );
  }
  // After a failure the form stays mounted, so what was typed is still there for another try.
  return (
    <SignInFrame title="Create Account" line="Create an account and request admin approval">
      <SignInForm onSend={form.submit}>
        {signUp.error && <Notice tone="error">{signUpFailure(signUp.error)}</Notice>}
        <TextInput
          {...form.field('username')}
          label="Username"
          placeholder="Choose a username"
          autoComplete="username"
          autoCapitalize="off"
          spellCheck={false}
        />
        <TextInput
          {...form.field('email')}
          type="email"
          label="Email"
          placeholder="Enter your email"
          autoComplete="email"
        />
        <TextInput
          {...form.field('password')}
          type="password"
          revealPassword
          label="Password"
          placeholder="Create a password"
          helperText="At least 8 characters with a lowercase letter and a number"
          autoComplete="new-password"
        />
        <Button type="submit" fullWidth loading={signUp.isPending}>
          Create Account
        </Button>
      </SignInForm>
      <p className={frame.foot}>
        <span>
          Already have an account? <Link to="/login">Sign In</Link>
        </span>
      </p>
    </SignInFrame>
  );
}

/**
 * A request without an answer may still have reached the server, and a plain failure message would
 * invite a second attempt with a name that is now taken.
 */
const requestAccount = (data: SignUp) =>
  passwordSignUp(data).catch(
    sayIfUnanswered('Your account may have been created: sign in to see if it was.'),
  );

/** What the server says about a refusal would tell strangers which names are taken. */
const signUpFailure = (failure: Error) =>
  errorText(failure instanceof ApiError ? null : failure, 'Registration failed. Please try again.');
