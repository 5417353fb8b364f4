import { Wallet } from 'lucide-react';
import type { App } from '#/ui/app/app.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { walletWidgets } from './widgets.ts';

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
