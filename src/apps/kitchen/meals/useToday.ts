import { toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';

/** The device's day, also on a screen that stays open past midnight. */
export const useToday = (): string => toIsoDate(useNow());
