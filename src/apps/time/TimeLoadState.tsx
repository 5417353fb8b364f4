import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Failure } from '#/ui/page/Failure.tsx';

/** Stands in for a read that has no answer yet. */
export function TimeLoadState({
  read,
  what,
}: {
  read: { isError: boolean; refetch: () => unknown };
  what: string;
}) {
  if (!read.isError) return <LoadingLine>Loading {what}…</LoadingLine>;
  return <Failure action={{ label: 'Retry', run: read.refetch }}>Could not load {what}.</Failure>;
}
