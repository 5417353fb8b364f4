import { Loaded, type LoadedProps } from '#/ui/page/Loaded.tsx';

interface TimeLoadedProps<Read extends LoadedProps['read']>
  extends Pick<LoadedProps<Read>, 'read' | 'guess' | 'children'> {
  /** What is loading, such as "this week". */
  what: string;
}

/** `Loaded` with the texts shared by all of Time. */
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
