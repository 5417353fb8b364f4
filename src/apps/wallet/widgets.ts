import type { WidgetDefinition } from '#/ui/app/app.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

export const walletWidgets: WidgetDefinition[] = [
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
