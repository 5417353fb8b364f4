/*
 * Describes the wallet to the surrounding app: one entry, its route and a balance widget. The
 * widget's content and `senders` stay behind dynamic imports, so this module can be read without
 * loading the code that they name.
 */
import { Wallet } from 'lucide-react';
import type { App, WidgetDefinition } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';
import { WalletPage } from './lazyScreens.ts';

const widget = lazyScreens(() => import('./widgets.ts'));

const walletWidgets: WidgetDefinition[] = [
  {
    id: 'wallet/balance',
    app: 'wallet',
    name: 'Balance',
    w: 4,
    h: 4,
    height: false,
    actions: ['Add expense', 'Add income', 'Add an account'],
    Content: widget('BalanceWidget'),
  },
];

export const wallet: App = {
  entries: [{ id: 'wallet', label: 'Wallet', path: '/wallet', icon: Wallet }],
  routes: [{ path: 'wallet', Component: WalletPage }],
  widgets: walletWidgets,
  senders: () => import('./screens.ts'),
};
