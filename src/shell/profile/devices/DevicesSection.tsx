/*
 * Lists the user's sign-in sessions, one row for each, with a button to sign out any device but
 * the current one and a button for all the others together. One query feeds both the list and the
 * decision to show the shared button. The buttons don't edit the list: their hooks in client.ts do
 * the request and name the sessions query as what it changes.
 */
import { Monitor, Smartphone, Tablet } from 'lucide-react';
import { useSignInSessionsQuery } from '#/api/iam.ts';
import type { SignedInSession } from '#/api/iamRecords.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useSignOutDevice, useSignOutOthers } from '../client.ts';
import { relativeTimeText } from '../relativeTimeText.ts';
import { SettingRow } from '../SettingRow.tsx';
import { SettingsSection } from '../SettingsSection.tsx';
import { deviceLabel } from './deviceLabel.ts';

/** The devices on which the user is signed in, with buttons to sign them out. */
export function DevicesSection() {
  const sessions = useSignInSessionsQuery();
  // This is undefined until the sessions are loaded and false if this device is the only one; in
  // both cases no button is drawn.
  const hasOthers = sessions.data?.data.some(({ current }) => !current);
  return (
    <SettingsSection section="devices" side={hasOthers && <SignOutOthersButton />}>
      <Loaded read={sessions} loading="Loading devices…" failed="Couldn't load your devices.">
        {({ data }) => (
          <SectionCard flush>
            {data.map((session) => (
              <DeviceRow key={session.id} session={session} />
            ))}
          </SectionCard>
        )}
      </Loaded>
    </SettingsSection>
  );
}

/**
 * As a component of its own, it calls its hook only while there are other devices to sign out.
 */
function SignOutOthersButton() {
  const signOut = useSignOutOthers();
  return (
    <Button variant="ghost" size="sm" loading={signOut.isPending} onClick={() => signOut.mutate()}>
      Sign out everywhere else
    </Button>
  );
}

/**
 * The keys are the kinds that deviceLabel returns, so a new kind there needs an icon here.
 */
const kindIcons = { phone: Smartphone, tablet: Tablet, computer: Monitor } as const;

function DeviceRow({ session }: { session: SignedInSession }) {
  const { id, current, last_active_at, user_agent } = session;
  const { label, kind } = deviceLabel(user_agent);
  // The hook runs for the current device too, because hooks can't be called conditionally; only
  // the button is left out. The label ends up in the notice, as in "Signed out of Edge on
  // Windows".
  const signOut = useSignOutDevice(id, label);
  return (
    <SettingRow
      icon={kindIcons[kind]}
      title={
        <>
          {label} {current && <Badge size="sm">This device</Badge>}
        </>
      }
      line={current ? 'Active now' : `Last active ${relativeTimeText(last_active_at)}`}
    >
      {!current && (
        <Button
          variant="ghost"
          size="sm"
          aria-label={`Sign out ${label}`}
          loading={signOut.isPending}
          onClick={() => signOut.mutate()}
        >
          Sign out
        </Button>
      )}
    </SettingRow>
  );
}
