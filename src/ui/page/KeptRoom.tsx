import { Fragment, type ReactNode } from 'react';
import { useRoom } from './rooms.ts';

interface KeptRoomProps {
  /** Tells it from the screen's other rooms. */
  name: string;
  isWaiting?: boolean;
  /** In pixels, for the very first visit: about as high as it mostly is. */
  guess?: number;
  children?: ReactNode;
}

/** Around what comes late, or not at all: while it waits it has the room that it took last time. */
export function KeptRoom({ name, isWaiting = false, guess, children }: KeptRoomProps) {
  const { height = guess, contents } = useRoom(name);
  if (isWaiting) return height ? <div style={{ height }} /> : null;
  return <Fragment ref={contents}>{children}</Fragment>;
}
