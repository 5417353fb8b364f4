import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { isInAppPath } from '#/platform/addresses.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { refreshUpdateReturnPath } from '#/platform/updateReturnPath.ts';

/** Opens the paths that the shell requests: from a notification, a widget or an external link. */
export function useShellOpenPath(): void {
  const { navigation, storage } = usePlatform();
  const navigate = useNavigate();
  useEffect(
    () =>
      navigation.onOpenPath((path) => {
        if (!isInAppPath(path)) return;
        refreshUpdateReturnPath(storage.local, path);
        navigate(path);
      }),
    [navigation, storage, navigate],
  );
}
