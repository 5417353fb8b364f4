/*
 * Calls five page-wide helpers at once, then starts the app asynchronously. The start builds one
 * platform object and passes it to the return path, the sign-in and the rendered app.
 */
import { createRoot } from 'react-dom/client';
import '#/ui/theme/global.css';
import { restoreShellSignIn } from '#/api/shellSignIn.ts';
import { createPlatform } from '#/platform/createPlatform.ts';
import { restoreUpdateReturnPath } from '#/platform/updateReturnPath.ts';
import { followMovedRows } from '#/shell/movedRows.ts';
import { OstrelApp } from '#/shell/OstrelApp.tsx';
import { keepRoomOfRemovedRows } from '#/shell/removedRows.ts';
import { ignoreStrayDrops } from '#/shell/strayDrops.ts';
import { ignoreStrayPresses } from '#/shell/strayPresses.ts';
import { selectWhatIsTypedAnew } from '#/shell/typedAnew.ts';

/** The order is fixed: the platform, the page the user was on, the sign-in, and only then the screen. */
async function startApp(): Promise<void> {
  const platform = await createPlatform();
  restoreUpdateReturnPath(platform);
  await restoreShellSignIn(platform);
  const root = document.getElementById('root');
  // Without an element with the id "root", nothing is rendered and no error is raised.
  if (root) createRoot(root).render(<OstrelApp platform={platform} />);
}

ignoreStrayDrops();
ignoreStrayPresses();
followMovedRows();
keepRoomOfRemovedRows();
selectWhatIsTypedAnew();
// Nobody awaits the start, so the helpers above never wait for the platform.
startApp();
