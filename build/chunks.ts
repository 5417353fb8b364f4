import type { Rolldown } from 'vite';

const appOf = (id: string) => /\/src\/apps\/(\w+)\//.exec(id)?.[1];

/** Whether a module lists what is rendered on Home or beside it, in every shell. */
const isWidgetList = (id: string) =>
  /\/src\/apps\/.*\/(widgets|pieces)\.ts$/.test(id) && !id.includes('/phone/');

/**
 * By default, the bundler makes a file for every set of modules that the same screens share: the first
 * Home then loads 190 files, most of them one icon or a sliver of the start code.
 */
export const chunks: Rolldown.OutputOptions = {
  codeSplitting: {
    groups: [
      { name: 'start', tags: ['$initial'], priority: 3 },
      {
        debugName: 'common',
        name: (id, graph) => (!appOf(id) && isNeededByWidgets(id, graph) ? 'common' : null),
        priority: 2,
      },
      {
        debugName: 'widgets',
        name: (id, graph) => (isNeededByWidgets(id, graph) ? `${appOf(id)}-widgets` : null),
        // Whatever a widget imports from another app stays in that app's file.
        includeDependenciesRecursively: false,
        priority: 1,
      },
      { name: 'dialogs', test: /\/ui\/dialogs\/\w*Dialog\.tsx$/ },
      { name: 'sharedIcons', test: /lucide-react/, minShareCount: 2 },
    ],
  },
  // Every app has a `screens.ts`: the network panel should show which app a file belongs to.
  chunkFileNames: ({ facadeModuleId }) => {
    const app = appOf(facadeModuleId ?? '');
    return `assets/${app ? `${app}-` : ''}[name]-[hash].js`;
  },
};

function isNeededByWidgets(id: string, graph: Rolldown.ChunkingContext): boolean {
  const importers = new Set([id]);
  for (const importer of importers) {
    if (isWidgetList(importer)) return true;
    for (const next of graph.getModuleInfo(importer)?.importers ?? []) importers.add(next);
  }
  return false;
}
