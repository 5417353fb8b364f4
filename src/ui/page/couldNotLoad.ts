import { isHopeless } from '#/api/ApiError.ts';

/** Why a record's page is missing: "Could not load this title. It no longer exists." */
export const couldNotLoad = (what: string, { error }: { error: unknown }): string =>
  `Could not load ${what}.${isHopeless(error) ? ' It no longer exists.' : ''}`;
