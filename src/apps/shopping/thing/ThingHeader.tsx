/*
 * Puts a thing's title, summary, menu and stage mark at the top of its page. It changes nothing
 * itself: editing and moving go to the parent through callbacks, and the parent also supplies the
 * buttons before the menu. The menu is built from the thing, with an entry for each stage that can
 * be chosen and a link for each chat session tied to it.
 */
import { MessageCircle } from 'lucide-react';
import type { ReactNode } from 'react';
import { MenuItem, MenuLink, MenuRule } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import look from '../look.module.css';
import { thingSummaryLine } from '../prices.ts';
import {
  type ChosenStage,
  chosenStages,
  type ShoppingThing,
  shortDate,
  shownOption,
  thingStageLabels,
} from '../records.ts';
import { StageMark } from './StageMark.tsx';

interface ThingHeaderProps {
  thing: ShoppingThing;
  /** Shown before the menu. */
  actions: ReactNode;
  /**
   * Called with a stage other than the current one, since the menu disables the entry of the stage
   * that the thing is in.
   */
  onMove: (stage: ChosenStage) => void;
  onEdit: () => void;
}

export function ThingHeader({ thing, actions, onMove, onEdit }: ThingHeaderProps) {
  // The empty object keeps the destructuring from failing for a need, or for an item without a
  // shown option. Both names are then undefined and the summary ends after its first part. A shop
  // without a link is shown as plain text.
  const { shop, link } = (thing.kind === 'item' && shownOption(thing)) || {};
  // The date comes from the first purchase in the list. A bought thing without purchases has none,
  // and the mark then shows the stage alone.
  const boughtOn = thing.stage === 'bought' ? thing.purchases[0]?.on : undefined;
  return (
    <div className={look.stack}>
      <PageHeader
        title={thing.title}
        summary={
          <>
            {thingSummaryLine(thing)}
            {shop && ' · '}
            {shop && link ? <OutsideLink href={link}>{shop}</OutsideLink> : shop}
          </>
        }
        actions={
          <div className={look.actions}>
            {actions}
            <MoreMenu label="More">
              <MenuItem onSelect={onEdit}>Edit</MenuItem>
              <MenuRule />
              {chosenStages.map((stage) => (
                <MenuItem
                  key={stage}
                  disabled={stage === thing.stage}
                  onSelect={() => onMove(stage)}
                >
                  {thingStageLabels[stage]}
                </MenuItem>
              ))}
              {thing.chat_session_ids.length > 0 && <MenuRule />}
              {thing.chat_session_ids.map((id) => (
                <MenuLink
                  key={id}
                  to={`/chat/${encodeURIComponent(id)}`}
                  icon={<MessageCircle size={16} />}
                >
                  Chat
                </MenuLink>
              ))}
            </MoreMenu>
          </div>
        }
      />
      <StageMark stage={thing.stage} since={boughtOn && shortDate(boughtOn)} />
    </div>
  );
}
