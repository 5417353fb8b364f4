import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';

/** The device's day; it moves on within half a minute of midnight. */
export const useToday = (): string => toIsoDate(useNow());
