/*
 * Joins the split pieces again, matches in angle brackets, so that lost letters show too.
 */
import { expect, test } from 'vitest';
import { splitAtMatches } from './matches.ts';

// Matches don't overlap: "aa" is found at 0 and 2, leaving one "a".
test.each([
  ['Harbour walk', '', 'Harbour walk'],
  ['Harbour walk', 'ferry', 'Harbour walk'],
  ['Walk after walk', 'WALK', '<Walk> after <walk>'],
  ['aaaaa', 'aa', '<aa><aa>a'],
  ['Rent (1.200) - or 1x200', '(1.200) -', 'Rent <(1.200) -> or 1x200'],
  ['İzmir and Ålesund', 'åle', 'İzmir and <Åle>sund'],
])('%s searched for "%s"', (text, query, marked) => {
  const pieces = splitAtMatches(text, query);
  expect(pieces.map((one) => (one.isMatch ? `<${one.text}>` : one.text)).join('')).toBe(marked);
});
