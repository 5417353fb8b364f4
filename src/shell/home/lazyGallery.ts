/*
 * Defers importing the widget gallery's module until lazyScreen calls the loader.
 */
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';

export const WidgetGallery = lazyScreen(
  async () => (await import('./gallery/WidgetGallery.tsx')).WidgetGallery,
);
