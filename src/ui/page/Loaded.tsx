import { Fragment, type ReactNode } from 'react';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ReadFailure } from './ReadFailure.tsx';
import { useRoom } from './rooms.ts';

/** The result of a query hook, including infinite queries and several queries combined. */
interface AnyRead {
  data: unknown;
  isError: boolean;
  refetch: () => unknown;
}

export interface LoadedProps<Read extends AnyRead = AnyRead> {
  read: Read;
  /** "Loading notes…"; null for secondary content that loads without a text. */
  loading: ReactNode;
  /** "Could not load notes." */
  failed: ReactNode;
  /** Names the reserved space, if another part of the screen has the same `failed` text. */
  room?: string;
  /** Offers "Try again" with the error, or the app's own wording for it. */
  canRetry?: boolean | string;
  /** In pixels, for the first visit: the usual height of the contents. */
  guess?: number;
  children: (data: Exclude<Read['data'], undefined>) => ReactNode;
}

/** In pixels: reserved for contents this device has never shown. Half of all contents are higher. */
const usualHeight = 320;

/**
 * Renders the loaded data, and reserves its space until then. Only a failed first request is
 * shown in that space, if there is any; when a later one fails, the known data stays as it is.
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
  const action = canRetry !== false && {
    label: canRetry === true ? 'Try again' : canRetry,
    run: read.refetch,
  };
  const space = height ?? (loading === null ? 0 : usualHeight);
  const isWaiting = read.data === undefined;
  // Without any space, it would move what is below: the header says it then.
  const failure = read.isError && (
    <ReadFailure isFirst={isWaiting && space > 0} action={action}>
      {failed}
    </ReadFailure>
  );
  if (isWaiting) {
    if (space === 0) return failure;
    if (failure || loading === null) return <div style={{ minHeight: space }}>{failure}</div>;
    return <LoadingLine height={space}>{loading}</LoadingLine>;
  }
  return (
    <>
      {failure}
      <Fragment key="contents" ref={contents}>
        {children(read.data as Exclude<Read['data'], undefined>)}
      </Fragment>
    </>
  );
}
