/*
 * Shows the shopping section of the settings: the user's preferences by group, each with a row
 * that opens the dialog, plus an Add button where the group allows it. A single piece of state in
 * the list says which dialog is open and for what, and closing the dialog clears it. The rows come
 * from useShoppingPreferences, so changes that are still on their way show up in them too.
 */
import { Plus, ThumbsDown, ThumbsUp } from 'lucide-react';
import { type ComponentType, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import type { SettingsFrameProps } from '#/ui/app/app.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import grid from '#/ui/page/pageGrid.module.css';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import look from '../look.module.css';
import { useShoppingPreferences } from './client.ts';
import { PreferenceDialog } from './PreferenceDialog.tsx';
import {
  type PreferenceGroup,
  preferenceGroups,
  preferenceSourceLabel,
  type ShoppingPreference,
} from './records.ts';

export function ShoppingProfileSection({ Frame }: { Frame: ComponentType<SettingsFrameProps> }) {
  return (
    <Frame section="shopping">
      <ShoppingPreferencesList />
    </Frame>
  );
}

function ShoppingPreferencesList() {
  // Undefined means that no dialog is open. A group alone opens it for adding, and a group with a
  // preference opens it for editing.
  const [opened, setOpened] = useState<{ group: PreferenceGroup; edited?: ShoppingPreference }>();
  // On a phone, the section is a page of its own, with no heading above these.
  const Heading = useDeviceClass() === 'mobile' ? 'h2' : 'h3';
  // The group headings and Add buttons don't wait for this. Until there is data, only the lists
  // are empty, with KeptRoom told to wait.
  const { data, isPending, isError } = useShoppingPreferences();
  // Looks the preference up again by its uuid, so that an open dialog gets the current values and
  // not those from the moment of the click. If it has left the list, the clicked copy is used:
  // with undefined, the open dialog would turn into one for adding. While adding, both sides are
  // undefined.
  const edited = data?.find(({ uuid }) => uuid === opened?.edited?.uuid) ?? opened?.edited;
  // The sections follow the order of preferenceGroups, and a preference whose group isn't among
  // them gets no row. The edited prop has to come after the spread of opened, because it replaces
  // the older copy in there.
  return (
    <div className={grid.stack}>
      {isError && <ReadFailure>Could not load Shopping.</ReadFailure>}
      {preferenceGroups.map((group) => (
        <section key={group.value} aria-label={group.label}>
          <div className={look.spread}>
            <Heading className={look.heading}>{group.label}</Heading>
            {group.canAdd && (
              <Button
                variant="link"
                size="sm"
                aria-label={`Add to ${group.label}`}
                onClick={() => setOpened({ group })}
              >
                <Plus size={16} aria-hidden="true" />
                Add
              </Button>
            )}
          </div>
          <KeptRoom name={group.label} isWaiting={!data}>
            <ul className={look.list}>
              {data
                ?.filter((one) => one.group === group.value)
                .map((one) => (
                  <li key={one.uuid}>
                    <PreferenceRow
                      preference={one}
                      onOpen={() => setOpened({ group, edited: one })}
                    />
                  </li>
                ))}
            </ul>
          </KeptRoom>
        </section>
      ))}
      {/* Last, so that nothing moves when it goes. */}
      {isPending && <LoadingLine>Loading Shopping…</LoadingLine>}
      {opened && (
        <PreferenceDialog {...opened} edited={edited} onClose={() => setOpened(undefined)} />
      )}
    </div>
  );
}

/**
 * One preference as a button. While its uuid is still an unsaved one, the row is inert: it can't
 * be clicked or focused, so nobody can edit or remove a preference that is still being created.
 */
function PreferenceRow({
  preference,
  onOpen,
}: {
  preference: ShoppingPreference;
  onOpen: () => void;
}) {
  const { label, value, sentiment } = preference;
  // Empty for a preference that the user entered without words of their own. The second line is
  // then left out.
  const source = preferenceSourceLabel(preference);
  return (
    <button type="button" className={look.row} inert={isUnsaved(preference.uuid)} onClick={onOpen}>
      <span className={look.texts}>
        <span className={look.spread}>
          <span>{label}</span>
          <span>
            {value}{' '}
            {sentiment === 'liked' && (
              <ThumbsUp size={14} className={look.liked} role="img" aria-label="Liked" />
            )}
            {sentiment === 'avoided' && (
              <ThumbsDown size={14} className={look.unwanted} role="img" aria-label="Avoided" />
            )}
          </span>
        </span>
        {source && <span className={look.muted}>{source}</span>}
      </span>
    </button>
  );
}
