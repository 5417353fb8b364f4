import { Wallet } from 'lucide-react';
import type { App, WidgetDefinition } from '#/ui/app/app.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

const walletWidgets: WidgetDefinition[] = [
  {
    id: 'wallet/balance',
    app: 'wallet',
    name: 'Balance',
    w: 4,
    h: 4,
    height: false,
    actions: ['Add expense', 'Add income', 'Add an account'],
    Content: lazyScreen(async () => (await import('./BalanceWidget.tsx')).BalanceWidget),
  },
];

export const wallet: App = {
  entries: [{ id: 'wallet', label: 'Wallet', path: '/wallet', icon: Wallet }],
  routes: [
    {
      path: 'wallet',
      Component: lazyScreen(async () => (await import('./WalletPage.tsx')).WalletPage),
    },
  ],
  widgets: walletWidgets,
};
