import type { Rolldown } from 'vite';

/**
 * Left alone, the bundler makes a file of every set of modules that the same screens share: with a
 * dozen apps that is hundreds of files, most of them one icon or a sliver of the start code.
 */
export const chunks: Rolldown.OutputOptions = {
  codeSplitting: {
    groups: [
      { name: 'start', tags: ['$initial'], priority: 1 },
      { name: 'sharedIcons', test: /lucide-react/, minShareCount: 2 },
    ],
  },
  // Every app has a `screens.ts` and a `widgets.ts`: the network panel should say whose it is.
  chunkFileNames: ({ facadeModuleId }) => {
    const app = /\/src\/apps\/(\w+)\//.exec(facadeModuleId ?? '')?.[1];
    return `assets/${app ? `${app}-` : ''}[name]-[hash].js`;
  },
};
