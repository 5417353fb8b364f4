/*
 * Joins a block's entries to their companies and words the outcome for the sorting cards. The
 * texts also serve as data: shelvingSummary looks for them among later messages to tell whether a
 * card has been answered, so a change of wording in shelvedText would leave earlier replies
 * unrecognised.
 */
import type { CompaniesBlock, CompanyShelf } from '#/ui/app/reply.ts';
import { dotted } from '#/ui/kit/texts.ts';
import {
  interestLevelLabel,
  interestLevelPhrase,
  interestLevels,
  type ListedCompany,
} from '../records.ts';
import { namesOf } from '../texts.ts';

type Shelved = Pick<ListedCompany, 'uuid' | 'name' | 'shelf'>;

/** A block's entries, each with its company. Entries whose company isn't saved are left out. */
export function withCompanies<Entry extends { company_uuid: string }, Company extends Shelved>(
  entries: readonly Entry[],
  companies: readonly Company[],
): (Entry & { company: Company })[] {
  // The result keeps the order of the entries, not that of the companies.
  const byId = new Map(companies.map((company) => [company.uuid, company]));
  return entries.flatMap((entry) => {
    const company = byId.get(entry.company_uuid);
    return company ? [{ ...entry, company }] : [];
  });
}

/** "Watching: 2 · kept Quayline" */
export const shelvedText = (shelf: CompanyShelf, count: number, kept: readonly Shelved[] = []) =>
  dotted(`${interestLevelLabel(shelf)}: ${count}`, kept.length > 0 && `kept ${namesOf(kept)}`);

/** The outcome of a shelving card, from later messages or the shelves; undefined while it is open. */
export function shelvingSummary(
  block: CompaniesBlock,
  companies: readonly Shelved[],
  later: readonly string[],
): string | undefined {
  const offered = block.offered_shelves;
  // A titled reply is recognised by its two ends alone, so it still counts after companies have
  // moved to other shelves.
  const answer = later.find(
    (text) =>
      text.endsWith(` · ${block.title}`) &&
      offered.some((shelf) => text.startsWith(`${interestLevelLabel(shelf)}: `)),
  );
  if (answer) return answer;

  const rows = withCompanies(block.companies, companies);
  // For each offered shelf, the companies that are now elsewhere are the kept ones. With 3 rows of
  // which 2 are on the shelf, the count is 2 and the third is named as kept.
  const filled = offered
    .map((shelf) => {
      const kept = rows.map(({ company }) => company).filter((company) => company.shelf !== shelf);
      return { shelf, kept, count: rows.length - kept.length };
    })
    .filter(({ count }) => count > 0);
  const untitled = filled.map(({ shelf, count, kept }) => shelvedText(shelf, count, kept));
  // An untitled reply must match in full, so it is found only while its count and kept names agree
  // with the present shelves.
  const untitledAnswer = later.find((text) => untitled.includes(text));
  if (untitledAnswer) return untitledAnswer;

  // Without a reply, the shelves decide. Each entry must have its company, and each ticked one
  // must be on an offered shelf; those not ticked may be anywhere.
  const isShelved =
    rows.length === block.companies.length &&
    rows.every(({ ticked, company }) => !ticked || offered.includes(company.shelf));
  if (!isShelved) return undefined;
  // An empty text becomes undefined, so that the card still counts as open.
  return dotted(...filled.map(({ shelf, count }) => shelvedText(shelf, count))) || undefined;
}

/** "2 watching · 1 not for me" */
export function tallyText(shelves: readonly CompanyShelf[]): string {
  // Follows the order of interestLevels, whatever the order of the shelves passed in. A level
  // without companies gives false instead of a part that starts with 0.
  const parts = interestLevels.map(({ value }) => {
    const count = shelves.filter((shelf) => shelf === value).length;
    return count > 0 && `${count} ${interestLevelPhrase(value)}`;
  });
  return dotted(...parts);
}
