import { useLayoutEffect, useRef } from 'react';
import { type Location, useLocation, useNavigate } from 'react-router';
import { currentDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useDialogEntry } from './dialogEntries.ts';
import { type AddressedDialog, dialogInAddress } from './dialogInAddress.ts';

/**
 * Which dialog the URL opens ("?medicine=new"), so that it can be linked to and survives a reload.
 * `names` are the parameters for dialogs. Opening one adds a history entry; with `replace` only on a
 * phone, where Back closes every dialog.
 */
export function useAddressDialog<Name extends string>(
  names: readonly Name[],
  { replace = false } = {},
) {
  const location = useLocation();
  const navigate = useNavigate();
  const shown = dialogInAddress(location.search, names);
  useDialogEntry(shown !== null);

  const dialogId = shown && `${location.pathname}?${shown.name}=${shown.value}`;
  const onView = useRef<{ dialogId: string; location: Location } | null>(null);
  useLayoutEffect(() => {
    onView.current = dialogId ? { dialogId, location } : null;
    return () => {
      onView.current = null;
    };
  }, [dialogId, location]);

  const show = (name: Name, value: string) => {
    const adds = !replace || currentDeviceClass() === 'mobile';
    navigate(addressWith(location, names, { name, value }), {
      replace: !adds,
      state: adds ? { ...location.state, addressDialog: true } : location.state,
      preventScrollReset: true,
    });
  };

  const close = () => {
    // Only once, and only from the dialog itself: the user may have left it while it was saving.
    if (onView.current?.dialogId !== dialogId) return;
    const here = onView.current.location;
    onView.current = null;
    if (here.state?.addressDialog) navigate(-1);
    else navigate(addressWith(here, names), { replace: true, state: here.state });
  };

  return { shown, show, close };
}

function addressWith(
  { pathname, search, hash }: Location,
  names: readonly string[],
  dialog?: AddressedDialog<string>,
) {
  const params = new URLSearchParams(search);
  for (const name of names) params.delete(name);
  if (dialog) params.set(dialog.name, dialog.value);
  return { pathname, search: params.toString(), hash };
}
