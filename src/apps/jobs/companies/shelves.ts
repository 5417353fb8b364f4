/*
 * Derives what the company lists show from the records, without changing them: named sections, a
 * steady order for these, and the status at the end of a row. `inOrderOf` is meant to run on the
 * result of `sectionsOf`, matching sections by name.
 */
import type { CompanyShelf } from '#/ui/app/reply.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { plural } from '#/ui/kit/plural.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { type ListedCompany, ruleKindLabels } from '../records.ts';
import { formatShortDate } from '../texts.ts';

export const noSector = 'No sector yet';

/** Grouped by sector or, on "Not for me", by the rule that put them there. The largest group first. */
export function sectionsOf(companies: ListedCompany[], shelf: CompanyShelf) {
  const nameOf = ({ sector, rule }: ListedCompany) => {
    if (shelf !== 'not_for_me') return sector || noSector;
    return rule ? dotted(rule.name, ruleKindLabels[rule.kind]) : 'Your call';
  };
  // Equal sizes fall back to the name: B with 3, C with 5 and A with 3 become C, A, B.
  return [...groupBy(companies, nameOf)]
    .map(([name, companies]) => ({ name, companies }))
    .sort((a, b) => b.companies.length - a.companies.length || a.name.localeCompare(b.name));
}

/** Sorts sections as they stood before; new ones come last. */
export function inOrderOf<Section extends { name: string }>(
  sections: readonly Section[],
  before: readonly Section[],
): readonly Section[] {
  if (sections === before) return sections;
  // Unknown names share the place after the last one, and the stable sort keeps their given order.
  // With A, B before and C, B, A, D now, the places are 2, 1, 0, 2 and the result is A, B, C, D.
  const placeOf = ({ name }: Section) => {
    const place = before.findIndex((one) => one.name === name);
    return place < 0 ? before.length : place;
  };
  return sections.toSorted((one, other) => placeOf(one) - placeOf(other));
}

/** The status at the end of a company's row. */
export function statusOf(company: ListedCompany): { text: string | null; warns?: boolean } {
  const { shelf, job_count, counts } = company;
  if (shelf === 'watch') return careersState(company);
  if (shelf === 'not_for_me') return { text: company.shelf_why };
  if (job_count === 0) return { text: null };
  return {
    text: counts.to_decide > 0 ? `${counts.to_decide} to decide` : plural(job_count, 'saved role'),
  };
}

/**
 * Matches anywhere in the free text of a note, in upper or lower case, so 'Unreadable page' counts
 * through 'unread'.
 */
const trouble = /could not|cannot|unread|failed|browser|blocked/i;

function careersState({ careers_url, careers_note, careers_checked_on: checked }: ListedCompany) {
  const state = careers_url ? careers_note || 'Not checked yet' : 'No careers page';
  return {
    text: dotted(state, checked && formatShortDate(checked)),
    warns: !careers_url || !checked || trouble.test(careers_note ?? ''),
  };
}
