/*
 * Replies to messages about tracked companies, mostly with a card that the user can act on. Most
 * of these scripts start from the companies whose shelf is still 'undecided'; only shelveCompanies
 * changes stored data, the others just show or acknowledge. Each pairs a pattern for the message
 * with a generator that yields steps and text.
 */
import { interestLevels, shelfForRuleKind } from '#/apps/jobs/records.ts';
import type { CompanyShelf, CompanyTrackingBlock } from '#/ui/app/reply.ts';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { Companies, type StoredCompany } from '../../jobs/companies.ts';
import { phraseFound, wordsOf } from '../../jobs/words.ts';
import { type Asked, call, type Script, say } from '../script.ts';

/**
 * The call has no input and its run only hands back the block, so showing a card writes nothing.
 */
const show = (tool: string, block: CompanyTrackingBlock) =>
  call(tool, {}, () => ({ output: block }));

/**
 * Read anew for each reply, so companies shelved by an earlier message no longer appear.
 */
function toLookAt({ services, owner }: Asked) {
  const companies = new Companies(services.store, owner);
  return { companies, undecided: companies.list().filter(({ shelf }) => shelf === 'undecided') };
}

const showRuleMatches: Script = {
  example: 'Which companies match my rules?',
  // The words must come in this order: “Do my rules match any companies” does not fit.
  fits: ({ text }) => /\bcompanies\b.*\bmatch\b.*\brules?\b/i.test(text),
  *reply(asked) {
    const { companies, undecided } = toLookAt(asked);
    const groups = groupBy(undecided, (company) => companies.ruleOf(company));
    // Companies without a rule are grouped under undefined. Removing that group here keeps the
    // size test below honest: it counts only real rules.
    groups.delete(undefined);
    for (const [rule, matches] of groups) {
      if (!rule) continue;
      yield show('show_companies', {
        kind: 'jobs_companies',
        title: `Matching “${rule.looks_for}”`,
        rule_uuid: rule.uuid,
        rule_name: rule.name,
        companies: matches.map(({ uuid }) => ({ company_uuid: uuid, ticked: true })),
        offered_shelves: [shelfForRuleKind(rule.kind), 'good_role'],
      });
    }
    yield say(
      groups.size > 0
        ? 'These have the words of a rule. Untick any that you want to keep.'
        : 'None that is still to look at.',
    );
  },
};

const showSorting: Script = {
  example: 'Help me sort my companies',
  fits: ({ text }) => /\bsort\b.*\bcompanies\b/i.test(text),
  *reply(asked) {
    const { companies, undecided } = toLookAt(asked);
    // At most six on one card; with ten undecided, the other four wait for a later message.
    const batch = undecided.slice(0, 6);
    // Says the line and ends the generator; void discards the result of the yield, as a script
    // returns nothing.
    if (batch.length === 0) return void (yield say('No company is left to look at.'));
    const suggestion = (company: StoredCompany): CompanyShelf => {
      // A rule decides before any finding does, so a company with a good sign still goes to its
      // rule's shelf.
      const rule = companies.ruleOf(company);
      if (rule) return shelfForRuleKind(rule.kind);
      const findings = companies.lookingFor.findings(company.found, []);
      return findings.some(({ flag }) => flag.kind === 'good') ? 'watch' : 'good_role';
    };
    yield show('show_sorting', {
      kind: 'jobs_sorting',
      title: `${batch[0]?.name} and others`,
      companies: batch.map((company) => ({
        company_uuid: company.uuid,
        suggested_shelf: suggestion(company),
      })),
    });
    yield say('I suggest watching those with a good sign.');
  },
};

/**
 * Takes the shortest start of up to 60 characters: “Logistics companies are not for me, thanks”
 * gives “Logistics”.
 */
const unwanted = /^(.{1,60}?) companies are not for me\b/i;

/** Really moves the companies. */
const shelveCompanies: Script = {
  example: 'Logistics companies are not for me',
  fits: ({ text }) => unwanted.test(text),
  *reply(asked) {
    const name = unwanted.exec(asked.text)?.[1] ?? '';
    const { companies, undecided } = toLookAt(asked);
    const company_uuids = undecided
      .filter(({ sector, does }) => phraseFound(name, wordsOf(sector, does)))
      .map(({ uuid }) => uuid);
    if (company_uuids.length === 0) return void (yield say('None of them is still to look at.'));
    // One object for both the move and the card, so the card lists exactly what was moved.
    const move = { company_uuids, shelf: 'not_for_me', why: name } as const;
    // The move happens inside the call, so it is undone if anything there throws. The rule is only
    // suggested in the output, not saved.
    yield call('shelve_companies', { shelf: move.shelf }, () => {
      companies.move(move);
      const suggested_rule = { name, looks_for: name, kind: 'not_my_kind' } as const;
      const output: CompanyTrackingBlock = { kind: 'jobs_shelved', ...move, suggested_rule };
      return { output };
    });
    yield say('I moved those that were still to look at. A rule would catch the next ones too.');
  },
};

const showBreakdown: Script = {
  example: 'Show my companies by sector',
  fits: ({ text }) => /\bcompanies\b.*\bby sector\b/i.test(text),
  *reply({ text }) {
    const named = interestLevels.find(({ label }) =>
      text.toLowerCase().includes(label.toLowerCase()),
    );
    // Without a shelf's label in the message, the first level is shown.
    const { value, label } = named ?? interestLevels[0];
    yield show('show_breakdown', { kind: 'jobs_breakdown', shelf: value });
    yield say(`This is your shelf “${label}”.`);
  },
};

/** Replies to the message that a card sends after saving. */
const hearCard: Script = {
  fits: ({ text }) =>
    /^Sorted .+: \d/.test(text) ||
    interestLevels.some(({ label }) => text.startsWith(`${label}: `)),
  *reply() {
    yield say('Noted. They are on their shelves in Jobs.');
  },
};

/**
 * The first that fits wins: “Sort my companies by sector” suits two of these and gets the sorting
 * card. Messages sent by cards are tested before the rest.
 */
export const companyCardScripts = [
  hearCard,
  showRuleMatches,
  showSorting,
  shelveCompanies,
  showBreakdown,
];
