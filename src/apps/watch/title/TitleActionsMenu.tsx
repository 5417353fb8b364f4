/*
 * Builds the menu of less frequent actions for a title: opening its source page, refreshing its
 * metadata, asking for recommendations and deleting it. Refreshing goes straight through `saves`,
 * while deleting is only reported to the caller.
 */
import { isOutsideLink } from '#/platform/addresses.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { MenuAnchor, MenuItem, MenuLink, MenuRule } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { providerName, type WatchEntry } from '../records.ts';
import type { TitleSaves } from '../useTitleSaves.ts';
import styles from './menus.module.css';

interface TitleActionsMenuProps {
  entry: WatchEntry;
  saves: TitleSaves;
  /**
   * Called as soon as the item is chosen. Nothing is deleted or confirmed in this menu, so the
   * caller has to ask first.
   */
  onDelete: () => void;
}

export function TitleActionsMenu({ entry: { title }, saves, onDelete }: TitleActionsMenuProps) {
  // The link and the refresh item depend on different fields: a title can have a source to refresh
  // from but no address that passes `isOutsideLink`, and then only the link is left out.
  const { source, source_url, fetched_at } = title;
  return (
    <MoreMenu label="Title actions">
      {source_url && isOutsideLink(source_url) && (
        <MenuAnchor link={<OutsideLink href={source_url} />}>
          View on {providerName(title)}
        </MenuAnchor>
      )}
      {source && (
        <MenuItem busy={saves.refreshing} onSelect={saves.refresh}>
          <span className={styles.twoLines}>
            Refresh metadata{' '}
            {fetched_at && (
              <small>
                Last fetched{' '}
                {deviceDateText(fetched_at, { dateStyle: 'medium', timeStyle: 'short' })}
              </small>
            )}
          </span>
        </MenuItem>
      )}
      <MenuLink to="/chat">Ask for recommendations</MenuLink>
      <MenuRule />
      <MenuItem danger onSelect={onDelete}>
        Delete title
      </MenuItem>
    </MoreMenu>
  );
}
