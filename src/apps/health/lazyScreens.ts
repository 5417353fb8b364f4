import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

export const HealthLayout = lazyScreen(
  async () => (await import('./HealthLayout.tsx')).HealthLayout,
);

/** Home leads to its text field, which can't open without the layout either. */
export const BodyPage = lazyScreen(async () => {
  const [{ BodyPage }] = await Promise.all([
    import('./body/BodyPage.tsx'),
    HealthLayout.code.fetch(),
  ]);
  return BodyPage;
});
