/*
 * Runs the reader on a fake drop that has just the members it uses.
 */
import { expect, test } from 'vitest';
import { readSkillDrop } from './readSkillDrop.ts';

const file = (fullPath: string) => ({
  isFile: true,
  name: fullPath.split('/').at(-1),
  fullPath,
  file: (give: (file: Blob) => void) => give(new Blob([`Text of ${fullPath}`])),
});

/** Returns one entry per batch. */
const folder = (...entries: object[]) => ({
  isDirectory: true,
  // Each call takes one entry out, then gives an empty batch, so a reader that stopped after the
  // first would miss files.
  createReader: () => ({
    readEntries: (give: (batch: object[]) => void) => give(entries.splice(0, 1)),
  }),
});

test('takes the topmost SKILL.md of a folder, and lists all other files', async () => {
  // The deeper SKILL.md comes first, so a depth-first search would pick the wrong one.
  const top = folder(folder(file('/a/docs/SKILL.md')), file('/a/logo.png'), file('/a/SKILL.md'));
  const drop = { items: [{ kind: 'file', webkitGetAsEntry: () => top }], files: [] };
  expect(await readSkillDrop(drop as unknown as DataTransfer)).toEqual({
    text: 'Text of /a/SKILL.md',
    other_files: ['/a/logo.png', '/a/docs/SKILL.md'],
  });
});
