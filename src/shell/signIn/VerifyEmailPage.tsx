/*
 * Confirms an email address with the token from the opened link, without any action by the user.
 * An effect sends the token once, and the mutation's state then selects one of four screens:
 * confirming, confirmed, no answer, or not confirmed.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { Link, useSearchParams } from 'react-router';
import { ApiError } from '#/api/ApiError.ts';
import { profileQueryKey, verifyEmail } from '#/api/iam.ts';
import { gotNoAnswer } from '#/api/senders.ts';
import { getAccessToken } from '#/api/tokens.ts';
import { SignInFrame } from './SignInFrame.tsx';

export function VerifyEmailPage() {
  const token = useSearchParams()[0].get('token');
  const queryCache = useQueryClient();
  const { mutate: verify, isSuccess, isError, error } = useMutation({ mutationFn: verifyEmail });
  // A ref outlives repeated effect runs, such as the double run of React's strict mode in
  // development, so the same token is not sent twice. A different token is still sent.
  const sentToken = useRef<string | null>(null);

  useEffect(() => {
    if (!token || sentToken.current === token) return;
    sentToken.current = token;
    verify(
      { token },
      { onSuccess: () => queryCache.invalidateQueries({ queryKey: profileQueryKey }) },
    );
  }, [token, verify, queryCache]);

  // The link may be opened where nobody is signed in, and the profile would be of no use there.
  const wayOn = getAccessToken() ? (
    <Link to="/profile">Go to your profile</Link>
  ) : (
    <Link to="/login">Sign in</Link>
  );
  if (isSuccess) {
    return (
      <SignInFrame
        title="Email confirmed"
        line="Ostrel will use this address for your account from now on."
      >
        {wayOn}
      </SignInFrame>
    );
  }
  // Without a token nothing is sent and there is no error, so the general text applies.
  const reason =
    (error instanceof ApiError && error.detail) ||
    'This confirmation link is invalid or has expired';
  // Tested first, because `isError` is true for a missing answer too, and that does not prove a
  // refusal.
  const failure = gotNoAnswer(error)
    ? {
        title: 'No answer came',
        line: 'Your email may have been confirmed. Look in your profile, or open the link again.',
      }
    : (!token || isError) && {
        title: 'Email not confirmed',
        line: `${reason}. You can send a new link from your profile.`,
      };
  if (failure) {
    return (
      <div role="alert">
        <SignInFrame {...failure}>{wayOn}</SignInFrame>
      </div>
    );
  }
  // Also covers the first render, before the effect has sent the token.
  return (
    <div role="status">
      <SignInFrame title="Confirming your email…">{null}</SignInFrame>
    </div>
  );
}
