import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

export const HealthLayout = lazyScreen(
  async () => (await import('./HealthLayout.tsx')).HealthLayout,
);

/** For screens with a text field that Home leads to: it can't open without the layout either. */
export async function withLayout<Code>(code: Promise<Code>): Promise<Code> {
  const [screens] = await Promise.all([code, HealthLayout.code.fetch()]);
  return screens;
}

export const BodyPage = lazyScreen(
  async () => (await withLayout(import('./body/BodyPage.tsx'))).BodyPage,
);
