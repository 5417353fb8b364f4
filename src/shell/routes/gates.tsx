/*
 * Each gate renders the nested routes through Outlet, or something else in their place: a redirect
 * for a missing server or session, a start screen while the account is loading or out of reach, a
 * message for users who are not admins. An account request that is refused also clears the tokens.
 */
import { useEffect } from 'react';
import { Navigate, Outlet } from 'react-router';
import { isRefusal } from '#/api/ApiError.ts';
import { useAccount } from '#/api/account.ts';
import { clearTokens, useCurrentUser, useIsSignedIn } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { PageErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { HideStartScreen, StartScreen, useServerHost } from '#/ui/start/StartScreen.tsx';
import { useEarlyDashboards } from '../home/client.ts';
import { useStoredSaves } from '../layout/useStoredSaves.ts';
import { useChangeServer } from '../useChangeServer.ts';
import styles from './gates.module.css';

/** Requires a chosen server in shells where the user can choose one. */
export function ServerGate() {
  const { server } = usePlatform();
  if (server.selectable && server.current() === null) return <Navigate to="/server" replace />;
  return <Outlet />;
}

/** Requires a signed-in user. Once the account has loaded, refetching it never unmounts the page. */
export function SessionGate() {
  const signedIn = useIsSignedIn();
  const userId = useCurrentUser()?.id;
  const { data: account, error, errorUpdateCount, isPending, isFetching, refetch } = useAccount();
  const refused = isRefusal(error);
  // Refetching resets the error, but the offline screen must stay until there is an answer.
  const unreachable = !account && !refused && errorUpdateCount > 0;
  // Before the screens, or they would show for a moment what those saves have changed.
  useStoredSaves();
  useEffect(() => {
    if (refused) clearTokens();
  }, [refused]);

  // A refusal redirects in this same render, because the effect that clears the tokens runs only
  // afterwards.
  if (!signedIn || refused) return <Navigate to="/login" replace />;
  // Must come before the isPending check. After a first failure errorUpdateCount is 1; trying
  // again without data makes the query pending once more, and the other order would swap the
  // offline screen and its button for the plain start screen.
  if (unreachable) return <UnreachableServer reading={isFetching} onTryAgain={() => refetch()} />;
  if (isPending) return <WaitingForAccount />;
  // The user's id is the key of the outlet, so when it changes, the pages remount and lose their
  // state.
  return (
    <HideStartScreen>
      <PageErrorBoundary>
        <Outlet key={userId} />
      </PageErrorBoundary>
    </HideStartScreen>
  );
}

/**
 * A component of its own, so that its hook runs only while the account is awaited.
 */
function WaitingForAccount() {
  useEarlyDashboards();
  return <StartScreen />;
}

function UnreachableServer({ reading, onTryAgain }: { reading: boolean; onTryAgain: () => void }) {
  const changeServer = useChangeServer();
  return (
    <StartScreen
      offline
      title={`Can’t reach ${useServerHost()}`}
      detail="Check the connection, or try again in a moment."
      actions={
        <>
          <Button loading={reading} onClick={onTryAgain}>
            Try again
          </Button>
          {changeServer && (
            <Button variant="ghost" onClick={changeServer}>
              Change server
            </Button>
          )}
        </>
      }
    />
  );
}

export function AdminGate() {
  const { data: account, isPending } = useAccount();
  if (isPending) return <p role="status">Checking admin access…</p>;
  // Tested after isPending, or admins would see the refusal until their account arrives. No
  // account counts as no admin.
  if (account?.role !== 'admin') {
    return (
      <div role="alert" className={styles.refused}>
        <h1>Admin access required</h1>
        <p>Only admins can view usage, manage providers and users, or inspect server storage.</p>
      </div>
    );
  }
  return <Outlet />;
}
