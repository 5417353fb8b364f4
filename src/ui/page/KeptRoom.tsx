import { Fragment, type ReactNode } from 'react';
import { useRoom } from './rooms.ts';

interface KeptRoomProps {
  /** Distinguishes it from other reserved spaces on the same screen. */
  name: string;
  /** Until there is data, also if it could not be read: a failure moves nothing either. */
  isWaiting?: boolean;
  /** In pixels, for the first visit: the usual height of the contents. */
  guess?: number;
  children?: ReactNode;
}

/** For content that appears late or not at all: while it loads, its last known height is reserved. */
export function KeptRoom({ name, isWaiting = false, guess, children }: KeptRoomProps) {
  const { height = guess, contents } = useRoom(name);
  if (isWaiting) return height ? <div style={{ height }} /> : null;
  return <Fragment ref={contents}>{children}</Fragment>;
}
