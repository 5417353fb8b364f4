import { Fragment, type ReactNode } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from './Failure.tsx';
import { useRoom } from './rooms.ts';

/** What a read hook gives, also one that reads page by page or joins several reads. */
interface AnyRead {
  data: unknown;
  isError: boolean;
  refetch: () => unknown;
}

export interface LoadedProps<Read extends AnyRead = AnyRead> {
  read: Read;
  /** "Loading notes…"; null for what comes beside other things, without a word. */
  loading: ReactNode;
  /** "Could not load notes." */
  failed: ReactNode;
  /** Names its room where another part of the screen says the same failure. */
  room?: string;
  /** Offers "Try again" with the failure, or the same in the app's own word. */
  canRetry?: boolean | string;
  /** In pixels, for the very first visit: about as high as the contents mostly are. */
  guess?: number;
  children: (data: Exclude<Read['data'], undefined>) => ReactNode;
}

/** In pixels: the room of what this device has never shown. Half of all contents are higher. */
const usualHeight = 320;

/**
 * Draws what was read, and keeps its room until then. Only a first read that failed takes its place;
 * when a later one fails, what is known stays and the failure stands above it.
 */
export function Loaded<Read extends AnyRead>({
  read,
  loading,
  failed,
  room = String(failed),
  canRetry = false,
  guess,
  children,
}: LoadedProps<Read>) {
  const { height = guess, contents } = useRoom(room);
  const failure = read.isError && (
    <Failure
      action={
        canRetry !== false && {
          label: canRetry === true ? 'Try again' : canRetry,
          run: read.refetch,
        }
      }
    >
      {failed}
    </Failure>
  );
  if (read.data === undefined) {
    if (failure || height === 0) return failure;
    if (loading !== null) {
      return <LoadingLine height={height ?? usualHeight}>{loading}</LoadingLine>;
    }
    return height === undefined ? null : <div style={{ height }} />;
  }
  return (
    <Fragment ref={contents}>
      {failure}
      {children(read.data as Exclude<Read['data'], undefined>)}
    </Fragment>
  );
}
