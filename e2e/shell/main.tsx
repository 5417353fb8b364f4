// The whole of Ostrel with small sample apps, so that the shell is tested with every kind of app, and
// with none that may change.
import { createRoot } from 'react-dom/client';
import '#/ui/theme/global.css';
// The real start page includes these styles.
import '#/ui/start/start.css';
import { restoreShellSignIn } from '#/api/shellSignIn.ts';
import { createPlatform } from '#/platform/createPlatform.ts';
import { OstrelApp } from '#/shell/OstrelApp.tsx';
import { sampleApps } from './sampleApps.tsx';

const platform = await createPlatform();
await restoreShellSignIn(platform);
const root = document.getElementById('root');
if (root) createRoot(root).render(<OstrelApp platform={platform} apps={sampleApps} />);
