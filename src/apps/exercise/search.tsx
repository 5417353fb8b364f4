/*
 * Offers “New routine” as a search action; the list is a constant, so useActions returns the same
 * array each time.
 */
import { Dumbbell } from 'lucide-react';
import type { AppSearch, PaletteItem } from '#/ui/app/search.ts';

const actions: PaletteItem[] = [
  {
    id: 'do:new-routine',
    kind: 'action',
    label: 'New routine',
    hint: 'Exercise · Train',
    to: '/exercise/routines/new',
    icon: <Dumbbell size={16} />,
  },
];

export const exerciseSearch: AppSearch = { useActions: () => actions };
