/*
 * Runs the search dialog on four small made-up apps instead of the real ones. Between them they
 * give places, actions, results from a server, a question to ask and a source that throws. The
 * dialog reaches them through the registry in the context, and what it opens shows up in the
 * output as an address with its state.
 */
import { useQuery } from '@tanstack/react-query';
import { CookingPot, ShoppingBasket } from 'lucide-react';
import { useLocation } from 'react-router';
import { createRegistry, RegistryContext } from '#/shell/registry.ts';
import { SearchDialog } from '#/shell/search/SearchDialog.tsx';
import { useSearchDialog } from '#/shell/search/searchDialog.ts';
import type { App } from '#/ui/app/app.ts';
import type { PaletteItem, SearchSource } from '#/ui/app/search.ts';
import { Button } from '#/ui/kit/Button.tsx';

/** Small apps for this page only. Tests answer for their records at "/find/<source>?q=…". */
const apps: App[] = [
  {
    entries: [],
    routes: [],
    search: async () => ({
      useResults: (query) => useFound('jobs', 'Jobs', 'job', query),
      useActions: () => [action('do:add-role', 'Add a role', '/jobs', 'Jobs')],
    }),
  },
  {
    entries: [
      {
        id: 'grocery',
        label: 'Grocery',
        path: '/grocery',
        icon: ShoppingBasket,
        sections: [
          { id: 'stock', label: 'Stock', path: '/grocery/inventory' },
          { id: 'recipes', label: 'Recipes', path: '/grocery/recipes' },
        ],
        jumps: [{ id: 'prices', label: 'Prices', path: '/grocery/prices' }],
      },
    ],
    routes: [],
    search: async () => ({
      useResults: (query) => useFound('recipes', 'Recipes', 'recipe', query),
      useActions: () => [
        action('do:scan', 'Scan a barcode', '/grocery/inventory/scan', 'Grocery · Stock'),
        action('do:new-recipe', 'New recipe', '/grocery/recipes/new', 'Grocery'),
      ],
    }),
  },
  {
    entries: [],
    routes: [],
    search: async () => ({
      useActions: () => [action('do:new-chat', 'New chat', '/chat')],
      // Offers to carry the typed text along as a draft, which arrives in the state of the new
      // location.
      ask: (text) => ({ to: '/chat', handoff: { kind: 'draft', text } }),
    }),
  },
  {
    entries: [],
    routes: [],
    search: async () => ({
      useResults: (query) => {
        // Throws while rendering, as a faulty app would, so that a test can see the other sources
        // carry on.
        if (query === 'break') throw new Error('A record that cannot be drawn');
        return { id: 'watch', label: 'Watch library', items: [], loading: false, failed: false };
      },
    }),
  },
];

/**
 * Made outside the component, so it stays the same object at each render.
 */
const registry = createRegistry(apps);

export default function SearchPieces() {
  const openSearch = useSearchDialog((dialog) => dialog.setOpen);
  const { pathname, state } = useLocation();
  return (
    <RegistryContext value={registry}>
      <main style={{ padding: 24 }}>
        <h1>Search</h1>
        <Button onClick={() => openSearch(true)}>Search</Button>
        <output>
          {pathname} {JSON.stringify(state)}
        </output>
      </main>
      <SearchDialog />
    </RegistryContext>
  );
}

/**
 * Asks the server for one source. Each pair of source and query has its own cache entry, an empty
 * query sends nothing, and a failure is reported without another try.
 */
function useFound(
  id: SearchSource['id'],
  label: string,
  kind: PaletteItem['kind'],
  query: string,
): SearchSource {
  const found = useQuery({
    queryKey: ['found', id, query],
    queryFn: async (): Promise<string[]> => (await fetch(`/find/${id}?q=${query}`)).json(),
    enabled: query !== '',
    retry: false,
  });
  // Until data arrives the list is empty. The kind in front keeps ids apart when two sources find
  // the same name: "job:Red" and "recipe:Red".
  const items = (found.data ?? []).map((name) => ({
    id: `${kind}:${name}`,
    kind,
    label: name,
    hint: label,
    to: `/${id}/${name}`,
  }));
  return { id, label, items, loading: found.isLoading, failed: found.isError };
}

function action(id: string, label: string, to: string, hint?: string): PaletteItem {
  return { id, kind: 'action', label, hint, to, icon: <CookingPot size={16} /> };
}
