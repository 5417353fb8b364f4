/*
 * Turns an uploaded SKILL.md into a name and a text that Skills can save. The header is optional:
 * what it lacks is taken from the first heading or from the name, and a file without a name or
 * instructions is refused.
 */
import { skillTitleFromName } from '#/apps/chat/records.ts';
import type { SkillText } from '#/apps/chat/skills/records.ts';
import { Refusal } from '../../family.ts';
import { skillNameOf } from './skills.ts';

/** Parses a SKILL.md: a header of `key: value` lines between two rules, then the instructions. */
export function readSkillFile(file: string): { name: string; text: SkillText } {
  // A byte order mark would keep the first line from being recognised as a rule.
  const lines = file.replace(/^\uFEFF/, '').split(/\r?\n/);
  const isRule = (line: string) => line.trimEnd() === '---';
  // -1 stands for no header, also when the second rule is missing.
  const end = isRule(lines[0] ?? '') ? lines.findIndex((line, at) => at > 0 && isRule(line)) : -1;
  const head = readHead(lines.slice(1, Math.max(0, end)));
  const body = lines
    .slice(end + 1)
    .join('\n')
    .trim();
  const heading = /^# +(.+)/.exec(body)?.[1];

  // A `name:` that is present but blank doesn't fall back to the heading, unlike a blank title
  // below.
  const name = skillNameOf(head.get('name') ?? heading ?? '');
  if (!name) throw new Refusal(422, 'This SKILL.md has no name in its head.');
  if (!body) throw new Refusal(422, 'This SKILL.md has no instructions.');
  const title = head.get('title') || heading || skillTitleFromName(name);
  const description = head.get('description') ?? '';
  return {
    name,
    text: { title: title.slice(0, 255), description: description.slice(0, 1024), body },
  };
}

/** A value can be quoted, or continue on indented lines. */
function readHead(lines: string[]): Map<string, string> {
  const entries = lines.join('\n').matchAll(/^([\w-]+):(.*(?:\n[ \t].*)*)/gm);
  return new Map(
    [...entries].map(([, key = '', value = '']) => {
      // Drops a block marker and folds the lines: ">", "  Use when", "  thirsty" becomes "Use when
      // thirsty".
      const line = value.replace(/^ *[>|][+-]?/, '').replace(/\s+/g, ' ');
      return [key, line.trim().replace(/^(["'])(.*)\1$/, '$2')];
    }),
  );
}
