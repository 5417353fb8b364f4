/*
 * Edits one tag group: its name, its icon and its list of tags. Nothing is stored here. An edit
 * builds a new group, or a new list of tags that is then put into a copy of the group, and hands
 * it to `onChange`; the parent's next `group` prop shows the result. The only state that `Tags`
 * sets itself is which tag has its icon picker open.
 */
import { Plus, X } from 'lucide-react';
import { useState } from 'react';
import { useToldOnce } from '#/ui/frame/toldOnce.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { takeNewName } from '#/ui/kit/whenDrawn.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import type { TagGroup } from '../../records.ts';
import look from '../symptoms.module.css';
import { useTagBox } from '../useTagBox.ts';
import { MoveButtons } from './MoveButtons.tsx';
import { NameField } from './settingRows.tsx';
import styles from './setup.module.css';

export interface TagGroupEditorProps {
  group: TagGroup;
  /**
   * Gets the whole group, with the fields that did not change, and not just the edited field.
   */
  onChange: (group: TagGroup) => void;
  onRemove: () => void;
}

/**
 * A group is never left without an icon: taking the icon away puts `icon:target` back, and so
 * removal is not offered while that is the icon.
 */
export function TagGroupEditor({ group, onChange, onRemove }: TagGroupEditorProps) {
  // A group name field that was just begun is handed to `takeNewName`; for other groups the ref
  // stays undefined.
  const [isNew] = useToldOnce('begins');
  return (
    <>
      <div ref={isNew ? takeNewName : undefined}>
        <NameField
          label="Group name"
          maxLength={80}
          value={group.name}
          onCommit={(name) => onChange({ ...group, name })}
        />
      </div>
      <IconField
        label="Group icon"
        context="health"
        showColor={false}
        icon={group.icon}
        allowRemove={group.icon !== 'icon:target'}
        onChange={({ icon }) => onChange({ ...group, icon: icon ?? 'icon:target' })}
      />
      <Tags tags={group.tags} onChange={(tags) => onChange({ ...group, tags })} />
      <Button variant="ghost" size="sm" className={look.atStart} onClick={onRemove}>
        Remove group
      </Button>
    </>
  );
}

type Tag = TagGroup['tags'][number];

/**
 * A label identifies its tag: it is the row's key, it decides which tag is removed, and it ties
 * the open picker to its row. Labels must therefore be unique within a group. A tag without an
 * icon has null there and shows a plus sign instead.
 */
function Tags({ tags, onChange }: { tags: Tag[]; onChange: (tags: Tag[]) => void }) {
  // The label of the tag whose picker is open, so at most one is open at a time. As it is no
  // index, the picker stays with its tag when the tag is moved up or down.
  const [choosingFor, setChoosingFor] = useState<string>();
  const box = useTagBox((label) => {
    // A label already in the list is ignored, which keeps the keys unique. The comparison is
    // exact: next to `Left`, a label `left` would count as another tag.
    if (!tags.some((tag) => tag.label === label)) onChange([...tags, { label, icon: null }]);
  });
  return (
    <Panel name="Tags" framed={false}>
      <ul className={look.rows}>
        {tags.map(({ label, icon }, index) => (
          <li key={label}>
            <div className={look.row}>
              <IconButton
                label={`Icon for ${label}`}
                aria-expanded={choosingFor === label}
                onClick={() => setChoosingFor(choosingFor === label ? undefined : label)}
              >
                {icon ? <AppIcon icon={icon} size="sm" /> : <Plus size={16} aria-hidden="true" />}
              </IconButton>
              <span className={look.words}>{label}</span>
              <MoveButtons name={label} list={tags} index={index} onMove={onChange} />
              <IconButton
                label={`Remove ${label}`}
                onClick={() => onChange(tags.filter((tag) => tag.label !== label))}
              >
                <X size={16} aria-hidden="true" />
              </IconButton>
            </div>
            {choosingFor === label && (
              <div className={styles.tagIcon}>
                <IconField
                  label={`Icon for ${label}`}
                  context="health"
                  showColor={false}
                  allowRemove
                  fallback="icon:plus"
                  icon={icon}
                  onChange={({ icon }) => onChange(tags.with(index, { label, icon }))}
                />
              </div>
            )}
          </li>
        ))}
      </ul>
      <div className={look.boxAndButton}>
        <TextInput size="sm" aria-label="New tag" {...box} />
        {/* The press ends the field, which adds the tag. */}
        <Button size="sm" variant="ghost" disabled={!box.value.trim()} {...endingField(() => {})}>
          Add tag
        </Button>
      </div>
    </Panel>
  );
}
