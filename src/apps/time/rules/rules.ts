/*
 * Puts time rules into words, checks them and reorders their ids, without changing what it is
 * given.
 */
import type { RuleBody, TimeRule } from '../records.ts';

export function ruleDescription({ app_id, title_contains }: RuleBody): string {
  return [app_id && `App ${app_id}`, title_contains && `title contains “${title_contains}”`]
    .filter(Boolean)
    .join(' and ');
}

export function validateRule(rule: RuleBody): string | undefined {
  if (!rule.app_id && !rule.title_contains) return 'Enter an app id, a title text, or both.';
  return rule.action === 'category' && !rule.category_id ? 'Choose a category.' : undefined;
}

export function moveRuleId(rules: TimeRule[], from: number, to: number): string[] {
  const ids = rules.map(({ id }) => id);
  // The inner splice runs first, so `to` is the final index: moving 0 to 2 in a, b, c gives b, c,
  // a.
  ids.splice(to, 0, ...ids.splice(from, 1));
  return ids;
}
