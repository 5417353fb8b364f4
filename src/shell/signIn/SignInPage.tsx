/*
 * Signs the user in with a name and a password, then opens the home page. Checked form data goes
 * to the mutation; its answer is stored as tokens before the navigation, so that the next page
 * finds them. The page also watches the sign-in state, which can change without this form being
 * sent.
 */
import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { Link, Navigate, useNavigate } from 'react-router';
import { ApiError } from '#/api/ApiError.ts';
import { passwordSignIn } from '#/api/iam.ts';
import { storeTokens, useIsSignedIn } from '#/api/tokens.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useChangeServer } from '../useChangeServer.ts';
import frame from './SignInFrame.module.css';
import { SignInForm, SignInFrame } from './SignInFrame.tsx';
import { signInSchema } from './signInRules.ts';
import { useCheckedForm } from './useCheckedForm.ts';

export function SignInPage() {
  const navigate = useNavigate();
  const changeServer = useChangeServer();
  const signIn = useMutation({ mutationFn: passwordSignIn });
  const signedIn = useIsSignedIn();
  // Keeps the value from the first render, so that a later sign-in can be told apart from a state
  // that already held when the page opened.
  const [wasSignedIn] = useState(signedIn);
  // These callbacks belong to this one call, so they do not run if the page is gone before the
  // answer arrives.
  const form = useCheckedForm(signInSchema, { login: '', password: '' }, (data) =>
    signIn.mutate(data, {
      onSuccess: (answer) => {
        storeTokens(answer.data);
        // Replaces the history entry, so that going back does not lead to the sign-in form again.
        navigate('/', { replace: true });
      },
    }),
  );

  // The user has signed in in another window: follow, as after a sign-out.
  if (signedIn && !wasSignedIn) return <Navigate to="/" replace />;
  return (
    <SignInFrame title="Sign In" line="Welcome back to Ostrel">
      <SignInForm onSend={form.submit}>
        {signIn.error && <Notice tone="error">{signInFailure(signIn.error)}</Notice>}
        <TextInput
          {...form.field('login')}
          label="Username"
          placeholder="Enter your username"
          autoComplete="username"
          autoCapitalize="off"
          spellCheck={false}
        />
        <TextInput
          {...form.field('password')}
          type="password"
          revealPassword
          label="Password"
          placeholder="Enter your password"
          autoComplete="current-password"
        />
        <Button type="submit" fullWidth loading={signIn.isPending}>
          Sign In
        </Button>
      </SignInForm>
      <div className={frame.foot}>
        <span>
          Don't have an account? <Link to="/register">Sign Up</Link>
        </span>
        {changeServer && (
          <Button variant="link" size="sm" onClick={changeServer}>
            Change server
          </Button>
        )}
      </div>
    </SignInFrame>
  );
}

/**
 * Turns a failure into a text by its kind: without an `ApiError` the server is taken as not
 * reached, otherwise the status decides.
 */
function signInFailure(failure: Error): string {
  if (!(failure instanceof ApiError)) {
    return 'Ostrel could not be reached. Check the connection, then try again.';
  }
  if (failure.status === 403) return 'Your account is awaiting admin approval or is inactive.';
  if (failure.status >= 500) return 'Ostrel could not sign you in. Try again in a moment.';
  // What remains is below 500 and not 403: a 401, for example, ends up here. The text does not say
  // whether the name or the password was wrong.
  return 'Invalid credentials. Please try again.';
}
