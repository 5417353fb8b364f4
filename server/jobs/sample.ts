/*
 * Fills a user's store with an invented job search. The order of the three steps matters:
 * companies are matched against the rules that writeLookingFor adds, and sample roles look up
 * their companies by name. Company rows come from a table grouped by shelf; random details fill
 * them out, and the particulars at the end of the file override these for a few names.
 */
import { keysOf, shelfForRuleKind } from '#/apps/jobs/records.ts';
import { weekdayFromMonday } from '../days.ts';
import type { Sample, Services } from '../family.ts';
import { sampleDays, seededRandom } from '../sampling.ts';
import { Companies } from './companies.ts';
import type { LookingFor } from './lookingFor.ts';
import { sampleCompanies } from './sampleCompanies.ts';
import { writeSampleRoles } from './sampleRoles.ts';

/** A front-end developer, six weeks into a job search. */
export const writeSampleJobs: Sample = (services, userId) => {
  const companies = new Companies(services.store, userId);
  writeLookingFor(services, companies.lookingFor);
  writeCompanies(services, companies);
  writeSampleRoles(services, userId);
};

function writeLookingFor(services: Services, lookingFor: LookingFor): void {
  const { day } = sampleDays(services);
  lookingFor.changeProfile({
    headline: 'Senior front-end developer',
    summary: 'A small team that builds something people need, near the harbour.',
    places: [
      { name: 'Hamburg', note: 'By bicycle from the new flat' },
      { name: 'Remote', note: 'Within two hours of my time zone' },
      { name: 'Lisbon', note: 'Not before next spring' },
    ],
    pay_now: 68_000,
    pay_floor: 64_000,
    pay_currency: 'EUR',
    about_md:
      'Eight years of building interfaces, the last four for a ticket shop. I led its design system and taught two juniors.\n\nI want calm weeks, users I can talk to, and no calls at night.',
  });
  // day counts backwards from today, so this was said 24 days ago and the next one 9 days ago.
  lookingFor.keepCorrection({ text: 'I have led projects, but never people.', said_on: day(24) });
  lookingFor.keepCorrection({ text: 'Two office days a week are fine.', said_on: day(9) });

  // biome-ignore format: a table.
  const flags = [
    ['good', 'Useful work', 'Wind, solar, heat pumps, climate, public transport, bicycles, patients or libraries', 'leaf', 5],
    ['good', 'Four-day week', 'Four-day week or 32 hours', 'calendar', 6],
    ['good', 'Small team', 'Small team', 'users', 0],
    ['good', 'Craft', 'Design system, accessible or open source', 'pen-tool', 2],
    ['issue', 'On call', 'On-call rota or night shifts', 'bell', 3],
    ['issue', 'Much travel', 'Frequent travel', 'plane', 4],
  ] as const;
  // The prefix is added here, so 'leaf' in the table is stored as 'icon:leaf'.
  for (const [kind, name, looks_for, icon, colour] of flags) {
    lookingFor.addFlag({ kind, name, looks_for, icon: `icon:${icon}`, colour });
  }

  const { rules } = lookingFor;
  rules.add({ kind: 'never', name: 'Gambling', looks_for: 'Betting or casinos' });
  rules.add({ kind: 'never', name: 'Tracking', looks_for: 'Ad tracking' });
  rules.add({ kind: 'not_my_kind', name: 'Crypto', looks_for: 'Crypto or blockchain' });
  rules.add({ kind: 'need_job', name: 'Agencies', looks_for: 'An agency or consulting' });
}

function writeCompanies(services: Services, companies: Companies): void {
  const { at, day, today } = sampleDays(services);
  // One generator with a fixed seed serves all companies in table order. A new row or a further
  // draw shifts the values of the companies after it.
  const random = seededRandom('companies');
  for (const shelf of keysOf(sampleCompanies)) {
    for (const [name, sector, does, place, work_mode] of sampleCompanies[shelf]) {
      const website = `https://${name.toLowerCase().replace(/\W+/g, '-')}.example`;
      // The particulars are spread last, so they win over the random values, which are drawn all
      // the same. Companies on the watch shelf also get careers fields, with the latest Monday as
      // the day of the check: on a Wednesday that is day(2), on a Monday today.
      const company = companies.add({
        name,
        sector,
        does,
        place,
        work_mode,
        website,
        people: random.pick(['12', '25', '40', '85', '140', '300']),
        money: random.pick(['Profitable', 'Seed', 'Series A', 'Series B', 'Family-owned']),
        has_logo: random.chance(0.7),
        ...(shelf === 'watch' && {
          careers_url: `${website}/careers`,
          careers_note: random.pick(['Nothing new', 'Two open roles', 'Only sales roles']),
          careers_checked_on: day(weekdayFromMonday(today)),
        }),
        ...particulars[name],
      });
      // A company without a sector stays unjudged. The others were judged at 19:00, between 8 and
      // 40 days ago.
      if (sector) companies.judge(company.uuid, at(random.between(8, 40), '19:00'));
      const rule = companies.ruleOf(company);
      // A rule counts as the reason only if its kind leads to the shelf that the table gives;
      // otherwise the company keeps the table's shelf without a rule.
      const byRule = rule && shelfForRuleKind(rule.kind) === shelf;
      // The shelf is set in a separate change after judging, so the table has the last word. If a
      // rule is the reason, its name replaces a shelf_why from the particulars.
      companies.change(company.uuid, {
        shelf,
        ...(byRule && { rule_uuid: rule.uuid, shelf_why: rule.name }),
      });
    }
  }
}

/**
 * The nulls are needed: leaving the fields out would keep the values that the watch shelf gives.
 */
const noCareersPage = { careers_url: null, careers_note: null, careers_checked_on: null };

/**
 * Keyed by the exact company name. A company that isn't listed spreads undefined, which adds
 * nothing, and a misspelt key is ignored without an error.
 */
const particulars: Record<string, Partial<ReturnType<Companies['get']>>> = {
  Tidewright: {
    shelf_why: 'Ten minutes from the new flat',
    research_md:
      'Founded by two meteorologists. Its forecasts tell crews when they can go out to the turbines.\n\n- Profitable for three years\n- Eleven developers in two teams\n- Known for long, calm release cycles',
    money: 'Profitable',
    notes: 'Sam knows their designer.',
  },
  Railnest: { careers_note: 'The page blocked the check' },
  Spokewell: noCareersPage,
  Inkharbour: noCareersPage,
  Rushcart: { shelf_why: 'How they treat their riders' },
  Glossfeed: { shelf_why: 'Not my world' },
};
