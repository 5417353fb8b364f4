/*
 * Lets the user choose which server the app talks to. The typed address goes to a mutation that
 * checks it, selects it, ends what belongs to the old server, and opens the sign-in page. A failed
 * check leaves the current server and the sign-in untouched, and its message appears above the
 * field.
 */
import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { endMedicineAlarms } from '#/api/medicineAlarms.ts';
import { setApiBase } from '#/api/serverBase.ts';
import { clearTokens } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { defaultServerAddress } from '#/platform/serverAddress.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useUpdates } from '../updates/useUpdates.ts';
import { SignInForm, SignInFrame } from './SignInFrame.tsx';

/** In a shell: asks for the server's address, checks it, and continues with its sign-in page. */
export function ServerPage() {
  const { server } = usePlatform();
  // Only the starting value: later changes of the server do not overwrite what is being typed.
  const [address, setAddress] = useState(server.current() || defaultServerAddress);
  const connect = useConnect();
  // An error with an empty message still needs a text, or the failure would not show at all.
  const failure = connect.error && (connect.error.message || 'Could not use this server.');
  return (
    <SignInFrame title="Server" line="Enter the address of your Ostrel server.">
      <SignInForm onSend={() => connect.mutate(address)}>
        {failure && <Notice tone="error">{failure}</Notice>}
        <TextInput
          type="url"
          inputMode="url"
          autoComplete="url"
          autoCapitalize="off"
          spellCheck={false}
          label="Server address"
          value={address}
          error={Boolean(failure)}
          onChange={setAddress}
        />
        <Button type="submit" fullWidth loading={connect.isPending}>
          Connect
        </Button>
      </SignInForm>
    </SignInFrame>
  );
}

/**
 * The steps run in sequence, and an error in one skips the rest. The check comes first for that
 * reason, and the tokens are cleared before the sign-in page opens, so that it starts signed out.
 */
function useConnect() {
  const platform = usePlatform();
  const navigate = useNavigate();
  const updates = useUpdates();
  return useMutation({
    mutationFn: async (address: string) => {
      // What is used from here on is the origin that the check returns, not the typed text.
      const origin = await platform.server.check(address);
      await platform.server.select(origin);
      // Before the switch, as this needs the old server and its sign-in.
      await endMedicineAlarms(platform);
      setApiBase(origin);
      clearTokens();
      navigate('/login');
      // Each server provides its own version of the interface.
      updates?.store.check(false);
    },
  });
}
