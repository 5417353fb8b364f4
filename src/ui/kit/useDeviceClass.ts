import { useSyncExternalStore } from 'react';

export type DeviceClass = 'mobile' | 'tablet' | 'desktop';

/** A phone held sideways is wide, but still a phone. */
const sidewaysPhone = '(max-width: 1000px) and (max-height: 480px) and (pointer: coarse)';

export function useDeviceClass(): DeviceClass {
  return useSyncExternalStore(followWindow, currentDeviceClass, () => 'desktop');
}

export function currentDeviceClass(): DeviceClass {
  if (window.innerWidth < 768 || window.matchMedia?.(sidewaysPhone).matches) return 'mobile';
  return window.innerWidth < 1200 ? 'tablet' : 'desktop';
}

/** There, focusing a field opens a keyboard that covers half of the page. */
export const hasTouchScreen = () => matchMedia('(pointer: coarse)').matches;

function followWindow(tell: () => void): () => void {
  const query = window.matchMedia?.(sidewaysPhone);
  window.addEventListener('resize', tell);
  query?.addEventListener('change', tell);
  return () => {
    window.removeEventListener('resize', tell);
    query?.removeEventListener('change', tell);
  };
}
