/*
 * Shapes stored roles for the screens: a list row, a whole role, the groups by standing, the
 * overview and the search by name. They share one row builder, which looks up the company and
 * joins the findings with the current flags. Standing is worked out from the stored role at each
 * read, and one pair of sort functions at the end decides what counts as best fit and as open
 * first.
 */
import {
  type JobRole,
  type JobsFindResult,
  type JobsOverview,
  keysOf,
  type ListedRole,
  newestFirst,
  type RolesByStanding,
  type Standing,
  standingLabels,
} from '#/apps/jobs/records.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { daysBetween } from '../days.ts';
import { shelfTotals } from './companies.ts';
import { canMarkDone, type Roles, type StoredRole, standingOf } from './roles.ts';

/**
 * Before a role is judged it shows no findings at all, not even those of its company.
 */
export function listedRole({ companies }: Roles, role: StoredRole): ListedRole {
  const company = companies.get(role.company_uuid);
  return {
    uuid: role.uuid,
    title: role.title,
    company_uuid: company.uuid,
    company_name: company.name,
    location: role.location,
    location_note: role.location_note,
    work_mode: role.work_mode,
    pay_min: role.pay_min,
    pay_max: role.pay_max,
    pay_currency: role.pay_currency,
    pay_note: role.pay_note,
    fit_score: role.fit_score,
    findings: role.judged_at ? companies.lookingFor.findings(role.found, company.found) : [],
    judged_at: role.judged_at,
    standing: standingOf(role),
    closed_reason: role.closed_reason,
    first_seen_on: role.first_seen_on,
    next_action: role.next_action,
    next_action_due: role.next_action_due,
  };
}

export function wholeRole(roles: Roles, role: StoredRole): JobRole {
  // The raw findings hold flag ids and are left out. The row built next supplies them joined with
  // their flags and with the company's findings.
  const { found: _, ...stored } = role;
  const listed = listedRole(roles, role);
  return {
    ...stored,
    ...listed,
    company: { unread: roles.companies.get(role.company_uuid).unread },
    not_found: roles.companies.lookingFor.notFound(role, listed.findings),
    done_available: canMarkDone(role),
  };
}

export function rolesByStanding(roles: Roles): RolesByStanding {
  const all = newestFirst(roles.list(), lastMoved);
  const groups = groupBy(all, standingOf);
  return {
    total: all.length,
    groups: keysOf(standingLabels).map((standing) => {
      // Standings come from the labels, so one without roles still gets a group with a total of 0.
      const group = groups.get(standing) ?? [];
      // Sorting is stable, so roles with the same score stay newest first.
      if (standing === 'to_decide') group.sort(bestFitFirst);
      return { standing, total: group.length, roles: group.map((role) => listedRole(roles, role)) };
    }),
  };
}

export function overviewOf(roles: Roles, today: string): JobsOverview {
  const all = roles.list();
  const listed = (role: StoredRole) => listedRole(roles, role);
  // The result follows the order of the arguments: for `going_for` below, roles in talks come
  // before those still to be sent.
  const standing = (...wanted: Standing[]) =>
    wanted.flatMap((one) => all.filter((role) => standingOf(role) === one));
  // Sorted before grouping, so that the roles within a company come best fit first.
  const toDecide = standing('to_decide').sort(bestFitFirst);
  const groups = [...groupBy(toDecide, (role) => role.company_uuid)];
  // Dates written as year, month and day compare correctly as text, and a step due today counts.
  // The most overdue come first. With five due, three are shown and `due_more` is 2. The fallback
  // to today only satisfies the types, since roles without a date are already gone.
  const due = all
    .filter((role) => !role.closed_reason && role.next_action_due && role.next_action_due <= today)
    .map((role) => ({ role, overdue_days: daysBetween(role.next_action_due ?? today, today) }))
    .sort((a, b) => b.overdue_days - a.overdue_days);
  const companies = roles.companies.list();
  // The figures cover roles that last moved fewer than 30 days ago, so a move 29 days back counts
  // and one 30 days back doesn't. The other parts look at roles of any age.
  return {
    figures: figuresOf(all.filter((role) => daysBetween(lastMoved(role), today) < 30)),
    today: {
      due: due.slice(0, 3).map(({ role, overdue_days }) => ({ job: listed(role), overdue_days })),
      due_more: Math.max(0, due.length - 3),
    },
    to_decide: groups.map(([uuid, group]) => ({
      company: { uuid, name: roles.companies.get(uuid).name },
      roles: group.map(listed),
    })),
    to_decide_company_total: groups.length,
    to_decide_role_total: toDecide.length,
    going_for: standing('in_talks', 'going_for', 'sent').map(listed),
    companies: { ...shelfTotals(companies), all: companies.length },
    profile: roles.companies.lookingFor.profile(),
    not_judged_count: toDecide.filter((role) => !role.judged_at).length,
  };
}

/**
 * Both kinds of closed role add up in `closed`. `all_closed_passed` needs at least one passed role
 * and none closed for another reason, so it is false when nothing is closed.
 */
function figuresOf(roles: StoredRole[]): JobsOverview['figures'] {
  const groups = groupBy(roles, standingOf);
  const count = (standing: Standing) => groups.get(standing)?.length ?? 0;
  return {
    to_decide: count('to_decide'),
    going_for: count('going_for'),
    sent: count('sent'),
    in_talks: count('in_talks'),
    closed: count('passed') + count('closed'),
    all_closed_passed: count('passed') > 0 && count('closed') === 0,
    total: roles.length,
  };
}

/** Companies with a matching name and all their roles, then others with their matching roles. */
export function findByName(roles: Roles, text: string, limit: number): JobsFindResult {
  // Blank text is part of every name, so it matches all companies and all their roles.
  const has = (name: string) => name.toLowerCase().includes(text.trim().toLowerCase());
  const byCompany = groupBy(roles.list(), (role) => role.company_uuid);
  const hits = roles.companies
    .list()
    .map((company) => {
      const isNamed = has(company.name);
      const own = byCompany.get(company.uuid) ?? [];
      return { company, isNamed, own: own.filter((role) => isNamed || has(role.title)) };
    })
    .filter(({ isNamed, own }) => isNamed || own.length > 0)
    .sort((a, b) => Number(b.isNamed) - Number(a.isNamed));
  // The totals count every hit, including companies beyond the limit and roles beyond the three
  // shown for each company.
  return {
    role_total: hits.reduce((sum, { own }) => sum + own.length, 0),
    company_total: hits.length,
    companies: hits.slice(0, limit).map(({ company: { uuid, name, does, place }, own }) => ({
      company: { uuid, name, does, place },
      role_total: own.length,
      roles: openFirst(own)
        .slice(0, 3)
        .map((role) => listedRole(roles, role)),
    })),
  };
}

/**
 * Sorts the given array itself and returns it, so callers must pass one they own. Closed roles go
 * last, and each half is ordered by fit.
 */
export const openFirst = (roles: StoredRole[]): StoredRole[] =>
  roles.sort((a, b) => Number(!!a.closed_reason) - Number(!!b.closed_reason) || bestFitFirst(a, b));

/**
 * A role without a score counts as -1 and so comes after one that scored 0.
 */
const bestFitFirst = (a: StoredRole, b: StoredRole) => (b.fit_score ?? -1) - (a.fit_score ?? -1);

/**
 * A role that hasn't changed stage yet counts from the day it was first seen.
 */
const lastMoved = (role: StoredRole) => role.stage_changed_at ?? role.first_seen_on;
