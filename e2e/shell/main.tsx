// The whole of Ostrel with small apps of the tests' own, so that the shell is tried on every kind
// of app and on none that may change. A test may also put another shell around the page.
import { createRoot } from 'react-dom/client';
import '#/ui/theme/global.css';
import '#/ui/start/start.css';
import { createPlatform } from '#/platform/createPlatform.ts';
import type { Platform } from '#/platform/platform.ts';
import { OstrelApp } from '#/shell/OstrelApp.tsx';
import { sampleApps } from './sampleApps.tsx';

const platform: Platform = { ...(await createPlatform()), ...shellOfTest() };
const root = document.getElementById('root');
if (root) createRoot(root).render(<OstrelApp platform={platform} apps={sampleApps} />);

function shellOfTest(): Partial<Platform> {
  return (window as { shellOfTest?: Partial<Platform> }).shellOfTest ?? {};
}
