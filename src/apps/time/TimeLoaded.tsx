import { Loaded, type LoadedProps } from '#/ui/page/Loaded.tsx';

interface TimeLoadedProps<Read extends LoadedProps['read']>
  extends Pick<LoadedProps<Read>, 'read' | 'guess' | 'children'> {
  /** "this week" */
  what: string;
}

/** What a part of a Time page has read, in the words they share. */
export function TimeLoaded<Read extends LoadedProps['read']>({
  what,
  ...rest
}: TimeLoadedProps<Read>) {
  return (
    <Loaded
      {...rest}
      loading={`Loading ${what}…`}
      failed={`Could not load ${what}.`}
      canRetry="Retry"
    />
  );
}
