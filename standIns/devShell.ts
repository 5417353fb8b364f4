import type { Plugin } from 'vite';

/**
 * Opens the dev server's page in a stand-in shell: `npm run dev -- --shell desktop`, or `phone`. Vite
 * ignores arguments after its own "--".
 */
export function devShell(): Plugin {
  const position = process.argv.indexOf('--shell');
  const shell = position < 0 ? null : process.argv[position + 1];
  if (shell !== null && shell !== 'desktop' && shell !== 'phone') {
    throw new Error('Say which shell: --shell desktop or --shell phone.');
  }
  return {
    name: 'ostrel-dev-shell',
    apply: 'serve',
    transformIndexHtml: () =>
      shell
        ? [
            {
              tag: 'script',
              attrs: { type: 'module' },
              children: `import '/standIns/${shell}.ts'; import '/standIns/panel.ts';`,
              injectTo: 'head-prepend',
            },
          ]
        : [],
  };
}
