/*
 * Checks how the items and tool steps of a reply become rows, links, cards and copied text.
 * `itemOf` and `stepOf` build the input, and most tests run the real chain of functions, such as
 * `mergeChanges` followed by `listedChanges`, instead of testing each alone. A small set of names
 * (Editor, Tide, Lamp) recurs, so that an expected row can be traced to its item.
 */
import { expect, test } from 'vitest';
import type { ChatItem, ChatToolStep } from '../records.ts';
import {
  jobsBlockOfStep,
  mergeShoppingBlocks,
  replyCopyText,
  watchRecommendationOfStep,
  withoutShelvedCompanies,
  withoutShownThings,
} from './blocks.ts';
import { isLinkablePath, listedChanges, mergeChanges } from './changes.ts';
import { itemOf, stepOf } from './testSteps.ts';
import { buildAssistantTurn } from './turns.ts';

const failed = { status: 'failed' } as const;
/**
 * The id is fixed because a case below points at this item through `job_uuid`.
 */
const role = itemOf('job', 'Editor', { id: '7' });
/**
 * Its rows say "updated" although the action is "added": only the action "created" is described as
 * added.
 */
const film = itemOf('watch', 'Tide', { action: 'added' });

// Each case has a title, the items of the message, the tool steps and the expected rows in order.
// In "only the second try" the failed call is known just by its title, and the later success with
// the same name removes it. The last case has three reasons for an empty list: a failed tool that
// doesn't save, a call still running, and an item whose address is not a known place.
test.each<[string, ChatItem[], ChatToolStep[], string[]]>([
  [
    'what was saved',
    [role, film, itemOf('skill', 'Trips')],
    [],
    ['Editor added', 'Tide updated', 'Trips skill added'],
  ],
  [
    'what an output says',
    [film],
    [stepOf('save_watch', { title: 'Tide' }, { status: 'on_hold', rating: 7 })],
    ['Tide on hold, rated 7/10'],
  ],
  [
    'a failed save first',
    [film],
    [stepOf('x__update_job_application', {}, '', failed)],
    ['Job application not saved', 'Tide updated'],
  ],
  [
    'a failed change of a saved thing',
    [role],
    [stepOf('save_job', { job_uuid: '7' }, '', failed)],
    ['Editor not saved'],
  ],
  [
    'only the second try',
    [],
    [
      stepOf('save_job', { title: 'Editor' }, '', failed),
      stepOf('save_job', {}, '', { item: role }),
    ],
    ['Editor added'],
  ],
  [
    'no failed read, running call or dead end',
    [{ ...role, href: '//evil.example' }],
    [
      stepOf('list_jobs', {}, '', failed),
      stepOf('save_job', {}, '', { status: 'running', item: film }),
    ],
    [],
  ],
])('the changes list %s', (_, items, steps, rows) => {
  const listed = listedChanges(mergeChanges(items, steps));
  expect(listed.map(({ name, description }) => `${name} ${description}`)).toEqual(rows);
});

test('only known places are linked', () => {
  // `/fitness/body` and the path under `/health/symptoms` match no pattern as they stand; they
  // pass because `redirectLegacyPath` is applied first.
  const known = [
    '/jobs/companies?shelf=watch',
    '/health/symptoms/a1/episodes/b2',
    '/fitness/body',
    '/time/day?date=2026-03-09',
    '/notes/documents/x',
  ];
  // Near misses: a day without its date, a date with something after it, and `month` where an id
  // of hexadecimal digits is expected.
  const others = [
    '/time/day',
    '/health?date=2026-03-09&x',
    '/shopping/month',
    '/admin',
    'https://a.example/wallet',
  ];
  expect([...known, ...others].filter(isLinkablePath)).toEqual(known);
});

/**
 * Repeats one hexadecimal digit in the form of a UUID, which is enough for `z.guid()`, as that
 * doesn't check the version digits.
 */
const uuid = (digit: string) => 'xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx'.replaceAll('x', digit);

test('an item has one card with all its options, which replaces its change', () => {
  const thing = (show: string, options: string) => ({
    show,
    thing_id: uuid('1'),
    title: 'Lamp',
    option_ids: [...options].map(uuid),
  });
  // The month in the second step is not a first day, so that whole step is discarded, option d
  // included. Options a and b from the first step and b and c from the last are left, merged to a,
  // b and c.
  const blocks = mergeShoppingBlocks([
    stepOf('apps__read_shopping_thing', {}, { shopping_blocks: [thing('options', 'ab')] }),
    stepOf(
      'read_shopping_month',
      {},
      { shopping_blocks: [thing('lines', 'd'), { show: 'month', month: '2026-03-09' }] },
    ),
    stepOf('pick_shopping_option', {}, { shopping_blocks: [thing('purchase', 'bc')] }),
  ]);
  expect(blocks).toEqual([thing('purchase', 'abc')]);
  const changes = mergeChanges([itemOf('shopping_thing', uuid('1')), role], []);
  expect(withoutShownThings(changes, blocks)).toMatchObject([{ name: 'Editor' }]);
});

test('a block of Jobs requires its exact tool and a company', () => {
  const block = {
    kind: 'jobs_companies',
    title: 'Near',
    offered_shelves: ['watch'],
    companies: [{ company_uuid: 'a' }],
  };
  // The tool's name and the block's kind differ on purpose: any of the Jobs tools may carry any of
  // the kinds. `ticked` is filled in by the schema.
  expect(jobsBlockOfStep(stepOf('show_sorting', {}, block))).toMatchObject({
    companies: [{ ticked: true }],
  });
  expect(jobsBlockOfStep(stepOf('x__show_companies', {}, block))).toBeUndefined();
  expect(
    jobsBlockOfStep(stepOf('show_companies', {}, { ...block, companies: [] })),
  ).toBeUndefined();

  const shelved = stepOf(
    'shelve_companies',
    {},
    { kind: 'jobs_shelved', company_uuids: ['a'], shelf: 'watch' },
  );
  // Company `a` is hidden by its id and `shelf:watch` by the shelf of the block, so only `b` keeps
  // its row.
  const changes = mergeChanges(
    ['a', 'shelf:watch', 'b'].map((id) => itemOf('job_company', id)),
    [],
  );
  expect(withoutShelvedCompanies(changes, [shelved])).toMatchObject([{ name: 'b' }]);
});

test('a recommendation keeps only web addresses, and is copied with the reply', () => {
  const title = {
    name: 'Tide',
    kind: 'movie',
    cover_url: 'javascript:1',
    source_url: 'https://a.example/t',
  };
  const step = stepOf(
    'recommend_watch',
    {},
    { recommendation: { title, reason: 'Calm', resolved: true } },
  );
  // The `javascript:` cover becomes `null` while the card survives, and the missing `cast` becomes
  // an empty list.
  expect(watchRecommendationOfStep(step)?.title).toMatchObject({ cover_url: null, cast: [] });
  expect(watchRecommendationOfStep({ ...step, ...failed })).toBeUndefined();
  const attachments = { activity: [step], items: [role] };
  const reply = { id: 'm', role: 'assistant', created_at: '' } as const;
  const turn = buildAssistantTurn({
    ...reply,
    messages: [{ ...reply, content: 'Try it.', attachments }],
  });
  // The order is the recommendation with its reason, the text, then the links to saved items, with
  // a blank line between them.
  expect(replyCopyText(turn)).toBe(
    '[Tide](https://a.example/t)\nCalm\n\nTry it.\n\n[Editor](/wallet)',
  );
});
