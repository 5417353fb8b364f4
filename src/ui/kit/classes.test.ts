/*
 * Reads the components and their style sheets as text, and fails with a list of the classes that a
 * sheet lacks.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, test } from 'vitest';

// TypeScript accepts any class name of a CSS module; a mistyped one just leaves its element unstyled.
test('every class that a component uses is in its style sheet', () => {
  const missing = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.tsx'))
    .flatMap((file) => {
      const code = readFileSync(join('src', file), 'utf8');
      const imports = code.matchAll(/^import (\w+) from '([^']+\.module\.css)';$/gm);
      return [...imports].flatMap(([line, name, path = '']) => {
        // A path with `#/` counts from `src`, any other from the component's folder:
        // "./Text.module.css" in ui/kit/Text.tsx becomes ui/kit/Text.module.css.
        const sheet = path.startsWith('#/') ? path.slice(2) : join(dirname(file), path);
        const rules = readFileSync(join('src', sheet), 'utf8').replaceAll(/\/\*.*?\*\//gs, '');
        const classes = new Set(Array.from(rules.matchAll(/\.([a-z][\w-]*)/gi), ([, one]) => one));
        // Finds dotted access only, not `styles[variant]`. The lookbehind skips longer words and
        // paths that end in the same name.
        const used = code
          .replace(line, '')
          .matchAll(new RegExp(`(?<![\\w./-])${name}\\.(\\w+)`, 'g'));
        return Array.from(used, ([, one]) => one)
          .filter((one) => !classes.has(one))
          .map((one) => `${file}: ${name}.${one}`);
      });
    });
  expect(missing).toEqual([]);
});
