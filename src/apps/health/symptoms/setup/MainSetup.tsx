/*
 * Shows the main settings of a symptom, with links to its treatments, reminders and tag groups.
 * The values come from the symptom passed in, and edits go up through onChange as partial fields,
 * so nothing is kept here. Settings that bear on places take a detour through withWhereGroup,
 * which may add or pick a tag group in the same change. Adding a group also hands over a callback
 * that opens its page.
 */
import { Plus } from 'lucide-react';
import type { MouseEvent } from 'react';
import { Link, useNavigate } from 'react-router';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { plural } from '#/ui/kit/plural.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { capitalised } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import type { Symptom, TagGroup } from '../../records.ts';
import { LinkRow } from '../LinkRow.tsx';
import { setupPath } from '../paths.ts';
import { bodyParts } from '../places/bodyPlaces.ts';
import { needsPlace } from '../records.ts';
import look from '../symptoms.module.css';
import { TreatmentList } from '../treatments/TreatmentList.tsx';
import { newTagGroup, withWhereGroup } from './groups.ts';
import { MoveButtons } from './MoveButtons.tsx';
import { NameField, SwitchRow } from './settingRows.tsx';
import styles from './setup.module.css';

/**
 * The fields are laid over the symptom by the receiver. The callback is passed on instead of being
 * called here, so the receiver decides when the page of a new group opens.
 */
export type SetupChange = (fields: Partial<Symptom>, open?: () => void) => void;

interface SetupProps {
  symptom: Symptom;
  onChange: SetupChange;
}

/**
 * Removing the icon puts back icon:activity, and removal isn't offered while that is the icon. The
 * line for reminders reads On for the daily question or the check after two hours; the evening
 * question by itself leaves it at Off.
 */
export function MainSetup({ symptom, onChange }: SetupProps) {
  const { reminders, flare_reminders, episode_word } = symptom;
  // Accepts undefined because flare_reminders may be missing, which then reads as Off.
  const onOrOff = (isOn: boolean | undefined) => (isOn ? 'On' : 'Off');
  return (
    <>
      <NameField
        text="Name"
        label="Symptom name"
        maxLength={120}
        value={symptom.name}
        onCommit={(name) => onChange({ name })}
      />
      <IconField
        label="Icon"
        context="health"
        showColor={false}
        icon={symptom.icon}
        allowRemove={symptom.icon !== 'icon:activity'}
        onChange={({ icon }) => onChange({ icon: icon ?? 'icon:activity' })}
      />
      <EpisodeFields symptom={symptom} onChange={onChange} />
      <div className={look.rows}>
        <TreatmentList symptom={symptom} />
        <LinkRow to={`${setupPath(symptom)}/flare-reminders`}>
          {`${capitalised(episode_word)} reminders · ${onOrOff(flare_reminders?.enabled)}`}
        </LinkRow>
      </div>
      <div className={look.rows}>
        <TagGroups symptom={symptom} onChange={onChange} />
        <LinkRow to={`${setupPath(symptom)}/reminders`}>
          {`Reminders · ${onOrOff(reminders.daily || reminders.two_hour)}`}
        </LinkRow>
        <SwitchRow
          text="Archived"
          label="Archive symptom"
          checked={symptom.archived}
          onChange={(archived) => onChange({ archived })}
        />
      </div>
    </>
  );
}

/**
 * A select deals in strings, so the empty one stands for a map of null and is turned back when
 * chosen. The other values are "body" or the key of a part, which wholePartPlaces compares with
 * place.part. Paired parts have labels in lower case, such as "hand", hence the capital added
 * here.
 */
const mapOptions = [
  { value: '', label: 'Off' },
  { value: 'body', label: 'Whole body' },
  ...bodyParts.map(({ key, label }) => ({ value: key, label: capitalised(label) })),
];

function EpisodeFields({ symptom, onChange }: SetupProps) {
  // The new fields are merged first, so that withWhereGroup judges the symptom as it will be.
  // Choosing the map "hand" for a symptom without groups thus sends the map together with a new
  // Where group and its uuid in place_group_uuid. Sending the fields alone would leave the symptom
  // without a group for its places.
  const change = (fields: Partial<Symptom>) => onChange(withWhereGroup({ ...symptom, ...fields }));
  // The choice of a Where group appears when episodes need a place and there is a group to choose.
  // Its placeholder is left out once a group is set.
  return (
    <div className={look.stack}>
      <NameField
        label="Each one is a"
        maxLength={40}
        value={symptom.episode_word}
        onCommit={(episode_word) => change({ episode_word })}
      />
      <SwitchRow
        label="Several at once, in different places"
        checked={symptom.several_at_once}
        onChange={(several_at_once) => change({ several_at_once })}
      />
      <div className={forms.formRow}>
        <Select
          label="Map where it is"
          options={mapOptions}
          value={symptom.map ?? ''}
          onChange={(map) => change({ map: map || null })}
        />
        {needsPlace(symptom) && symptom.groups.length > 0 && (
          <Select
            label="Where"
            placeholder={symptom.place_group_uuid ? undefined : 'Choose a group'}
            options={symptom.groups.map(({ uuid, name }) => ({ value: uuid, label: name }))}
            value={symptom.place_group_uuid ?? ''}
            onChange={(place_group_uuid) => change({ place_group_uuid })}
          />
        )}
      </div>
    </div>
  );
}

/**
 * Groups are saved as a whole list, whether one is added or moved, so their order in the array is
 * the order shown.
 */
function TagGroups({ symptom, onChange }: SetupProps) {
  const navigate = useNavigate();
  const { groups } = symptom;
  // The uuid is encoded because it becomes one segment of the path.
  const pathOf = ({ uuid }: TagGroup) => `${setupPath(symptom)}/groups/${encodeURIComponent(uuid)}`;
  const add = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    // A space that is typed before the group opens would add one more.
    currentTarget.blur();
    // Created before the change is sent, so the list and the address of its page use the same
    // uuid. The begins flag travels in the navigation state and not in the address, so the links
    // in the list, which lack it, open the page as that of an existing group.
    const group = newTagGroup();
    onChange({ groups: [...groups, group] }, () =>
      navigate(pathOf(group), { state: { begins: true } }),
    );
  };
  // Rows are keyed by uuid, so React moves a row along with its group instead of refilling it.
  // MoveButtons stands beside the link, not inside it, so that pressing it doesn't open the group.
  return (
    <Panel name="Tag groups" framed={false}>
      <div className={look.rows}>
        {groups.map((group, index) => (
          <div key={group.uuid} className={classes(look.chips, styles.groupRow)}>
            <Link to={pathOf(group)} className={look.row}>
              <AppIcon icon={group.icon} fallback="icon:target" size="sm" />
              <span className={look.words}>
                <span>
                  {group.name}
                  <span className={look.quiet}> · {plural(group.tags.length, 'tag')}</span>
                </span>
              </span>
            </Link>
            <MoveButtons
              name={group.name}
              list={groups}
              index={index}
              onMove={(groups) => onChange({ groups })}
            />
          </div>
        ))}
        <button type="button" className={classes(look.row, look.adds)} onClick={add}>
          <Plus size={16} aria-hidden="true" />
          Add a group
        </button>
      </div>
    </Panel>
  );
}
