// Pages that show components no screen uses yet, or all their states at once. To add one, put a
// `<name>.page.tsx` with a default export beside this file. Open it with `npm run dev` under
// /e2e/pieces/index.html?<name>; in a test, call `openPieces('<name>')` of ./test.ts.
import { QueryClientProvider } from '@tanstack/react-query';
import { type ComponentType, lazy, Suspense } from 'react';
import { createRoot } from 'react-dom/client';
import '#/ui/theme/global.css';
import { createQueryCache } from '#/api/queryCache.ts';
import { createPlatform } from '#/platform/createPlatform.ts';
import { PlatformProvider } from '#/platform/PlatformProvider.tsx';
import { PageRouter } from '#/ui/frame/PageRouter.tsx';
import { startThemeSync } from '#/ui/theme/theme.ts';

const pages = import.meta.glob<{ default: ComponentType }>('./*.page.tsx');
const name = location.search.slice(1).split(/[&=]/)[0];
const load = pages[`./${name}.page.tsx`];
const root = document.getElementById('root');

startThemeSync();
if (root && load) {
  const Page = lazy(load);
  createRoot(root).render(
    <PlatformProvider platform={await createPlatform()}>
      <QueryClientProvider client={createQueryCache()}>
        <PageRouter>
          <Suspense>
            <Page />
          </Suspense>
        </PageRouter>
      </QueryClientProvider>
    </PlatformProvider>,
  );
} else if (root) {
  root.textContent = `No page "${name}". There are: ${Object.keys(pages).join(', ')}`;
}
