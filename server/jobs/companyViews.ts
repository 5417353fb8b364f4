/*
 * Builds what the company pages show from stored companies and roles, and draws a logo for a
 * company name. The catalogue narrows companies by the typed text first, and its items, shelf
 * totals and facets are then counted from that one text match. Catalogue rows and the full view of
 * one company share a function that joins the company with its roles, findings and rule, so the
 * fields they have in common agree.
 */
import type {
  CompaniesPage,
  CompanyFilters,
  Facet,
  JobCompany,
  ListedCompany,
} from '#/apps/jobs/records.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { drawPng } from '../drawnFiles.ts';
import { seededRandom } from '../sampling.ts';
import { type StoredCompany, shelfTotals } from './companies.ts';
import { type Roles, type StoredRole, standingOf } from './roles.ts';
import { listedRole, openFirst } from './roleViews.ts';

const listFilters = ['shelf', 'sector', 'place', 'work_mode'] as const;
const alphabet = new Intl.Collator('en');

/** Totals and facets ignore their own filter, so that they show the other options. */
export function companiesPage(
  roles: Roles,
  filters: CompanyFilters,
  { page, size }: { page: number; size: number },
): CompaniesPage {
  const text = filters.q?.trim().toLowerCase() ?? '';
  const named = roles.companies
    .list()
    .filter(
      ({ name, sector, does }) =>
        !text || [name, sector, does].join(' ').toLowerCase().includes(text),
    );
  // Values within one filter are alternatives, while different filters must all hold. An absent or
  // empty list restricts nothing, and a company without a value fails any list of real values.
  // Naming a key in `except` leaves that filter out.
  const matching = (except?: string) =>
    named.filter((company) =>
      listFilters.every((key) => {
        const wanted = filters[key];
        return key === except || !wanted?.length || wanted.includes(company[key] ?? '');
      }),
    );
  // Companies without a value form a group of their own, which is dropped here. Equal counts fall
  // back to the alphabet.
  const facet = (key: Facet) =>
    [...groupBy(matching(key), (company) => company[key])]
      .flatMap(([value, companies]) => (value ? { value, count: companies.length } : []))
      .sort((a, b) => b.count - a.count || alphabet.compare(a.value, b.value));

  const matches = matching().sort((a, b) => alphabet.compare(a.name, b.name));
  const byCompany = groupBy(roles.list(), (role) => role.company_uuid);
  // Pages count from zero: with a size of 20, page 2 holds matches 40 to 59. A page past the end
  // is empty, but the total still counts every match.
  const page_items = matches
    .slice(page * size, (page + 1) * size)
    .map((company) => listedCompany(roles, company, byCompany.get(company.uuid) ?? []));
  return {
    page: { total: matches.length, page_items },
    totals: shelfTotals(matching('shelf')),
    facets: { place: facet('place'), work_mode: facet('work_mode') },
  };
}

export function wholeCompany(roles: Roles, company: StoredCompany): JobCompany {
  // Sorting in place is harmless because `at` filters into a new array.
  const own = openFirst(roles.at(company.uuid));
  const listed = listedCompany(roles, company, own);
  const { website, unread, judged_at, research_md, notes } = company;
  // Needs the findings made just above, so that a flag isn't reported as both found and not found.
  const not_found = roles.companies.lookingFor.notFound(company, listed.findings);
  const jobs = own.map((role) => listedRole(roles, role));
  return { ...listed, website, unread, judged_at, research_md, notes, not_found, jobs };
}

function listedCompany(
  { companies }: Roles,
  company: StoredCompany,
  own: StoredRole[],
): ListedCompany {
  const rule = companies.ruleOf(company);
  return {
    uuid: company.uuid,
    name: company.name,
    shelf: company.shelf,
    shelf_why: company.shelf_why,
    sector: company.sector,
    does: company.does,
    summary: company.summary,
    place: company.place,
    work_mode: company.work_mode,
    people: company.people,
    money: company.money,
    careers_url: company.careers_url,
    careers_note: company.careers_note,
    careers_checked_on: company.careers_checked_on,
    findings: companies.lookingFor.findings(company.found, []),
    job_count: own.length,
    counts: { to_decide: own.filter((role) => standingOf(role) === 'to_decide').length },
    rule: rule ? { uuid: rule.uuid, name: rule.name, kind: rule.kind } : null,
  };
}

type Color = [number, number, number];

// biome-ignore format: a table.
const grounds: Color[] = [
  [38, 70, 140], [20, 122, 110], [196, 84, 44], [110, 66, 170], [42, 48, 58], [176, 52, 92], [58, 124, 52],
];

/** Each function receives a point relative to the centre. */
const marks: ((x: number, y: number) => boolean)[] = [
  (x, y) => Math.abs(Math.hypot(x, y) - 0.22) < 0.07,
  (x, y) => Math.abs(x) + Math.abs(y) < 0.3,
  (x, y) => y < 0.22 && Math.abs(x) < (y + 0.28) * 0.56,
  (x, y) => Math.abs(x) < 0.3 && Math.abs(y - Math.sin(x * 14) * 0.09) < 0.07,
  (x, y) => Math.hypot(x, y) < 0.29 && Math.hypot(x - 0.14, y + 0.1) > 0.22,
];

/** A simple mark on a coloured background, always the same for the same name. */
export function drawLogo(name: string): Uint8Array {
  // The name is the seed, and both picks draw on it. Adding, removing or reordering entries in
  // either table can therefore change the logo of an existing name.
  const random = seededRandom(name);
  const ground = random.pick(grounds);
  const isMark = random.pick(marks);
  // Subtracting one half moves the centre to zero, where the marks expect it.
  return drawPng(96, 96, (x, y) => (isMark(x - 0.5, y - 0.5) ? [255, 255, 255] : ground));
}
