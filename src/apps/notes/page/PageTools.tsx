/*
 * Gives an open page its toggles for the history and links panels, and its actions menu. Both
 * panels share one value held by the caller, so opening one replaces the other. A wide screen gets
 * the toggles as buttons, while a narrow one hands the same callbacks to the menu.
 */
import { History, Link2 } from 'lucide-react';
import { type Dispatch, memo, type SetStateAction } from 'react';
import { isOffline } from '#/api/senders.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import type { NotebookEntry } from '../records.ts';
import type { DraftKeeper } from './DraftKeeper.ts';
import { PageActionsMenu } from './PageActionsMenu.tsx';

export type Panel = 'history' | 'links';

interface PageToolsProps {
  id: string;
  entry: NotebookEntry | undefined;
  keeper: DraftKeeper;
  panel: Panel | undefined;
  setPanel: Dispatch<SetStateAction<Panel | undefined>>;
}

/** The buttons in a page's top bar. On a phone, all of them are in its menu. */
export const PageTools = memo(function PageTools({
  id,
  entry,
  keeper,
  panel,
  setPanel,
}: PageToolsProps) {
  const isNarrow = useNarrowScreen();
  const checkpoint = () => keeper.flush(true);
  const toggle = (name: Panel) => setPanel(panel === name ? undefined : name);
  const toggleLinks = () => toggle('links');
  // The flush comes before the toggle, for closing as well as opening. If it rejects, the panel
  // stays as it is, and the empty handler keeps the rejection from going unhandled.
  const toggleHistory = () =>
    checkpoint().then(
      () => toggle('history'),
      () => {},
    );
  return (
    <>
      {!isNarrow && (
        <>
          <IconButton label="History" aria-pressed={panel === 'history'} onClick={toggleHistory}>
            <History size={18} strokeWidth={1.75} aria-hidden="true" />
          </IconButton>
          <IconButton label="Links" aria-pressed={panel === 'links'} onClick={toggleLinks}>
            <Link2 size={18} strokeWidth={1.75} aria-hidden="true" />
          </IconButton>
        </>
      )}
      <PageActionsMenu
        id={id}
        entry={entry}
        // Without a network, a page that is saved goes to the trash like any other change: later.
        beforeTrash={async () => {
          // Online, or with unsaved text, the flush is awaited, and its rejection reaches the menu
          // instead of being swallowed as in toggleHistory.
          if (!isOffline() || !keeper.isSaved()) await checkpoint();
        }}
        panels={isNarrow ? { toggleHistory, toggleLinks } : undefined}
      />
    </>
  );
});
