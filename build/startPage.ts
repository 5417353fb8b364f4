import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';
import { logoBody, logoPiece, logoPieceOpacity } from '../src/ui/kit/logo.ts';
import { darkTokens, lightTokens } from '../src/ui/theme/tokens.ts';

/**
 * Fills in the start page: the colours of both themes, the start screen's style, the boot script and
 * the logo are inlined into the document, so that it paints before anything else loads.
 */
export function startPage(): Plugin {
  const source = (name: string) => readFileSync(resolve('src/ui/start', name), 'utf8');
  return {
    name: 'ostrel-start-page',
    transformIndexHtml: {
      order: 'pre',
      handler: (html) =>
        html
          .replace(
            '<!-- start-style -->',
            () => `<style>${startStyle(source('start.css'))}</style>`,
          )
          .replace(
            '<!-- starting -->',
            () => `<script id="starting">${source('starting.js')}</script>`,
          )
          .replace('<!-- start-mark -->', () => mark),
    },
  };
}

const mark = `<svg viewBox="0 0 256 256" fill="currentColor" aria-hidden="true"><path fill-rule="evenodd" d="${logoBody}" /><path opacity="${logoPieceOpacity}" d="${logoPiece}" /></svg>`;

function startStyle(rules: string): string {
  const colors = (tokens: Record<string, string>) =>
    Object.entries(tokens)
      .map(([name, value]) => `--color-${name}:${value};`)
      .join('');
  return [
    `:root{color-scheme:light;${colors(lightTokens.colors)}}`,
    `:root[data-start-theme="dark"]{color-scheme:dark;${colors(darkTokens.colors)}}`,
    rules,
  ].join('\n');
}
