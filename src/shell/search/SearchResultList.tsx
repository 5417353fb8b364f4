import { CornerDownLeft } from 'lucide-react';
import { useEffect, useRef } from 'react';
import type { PaletteItem } from '#/ui/app/search.ts';
import { PaletteIcon } from './PaletteIcon.tsx';
import { assistantGroupId, type PaletteGroup } from './paletteResults.ts';
import styles from './SearchResultList.module.css';

interface SearchResultListProps {
  id: string;
  groups: readonly PaletteGroup[];
  /** The index of the active option among all options. */
  active: number;
  /** Texts shown above the assistant's group. */
  notes: readonly string[];
  /** On the page, options are higher; in the dialog, the active one shows the Enter key. */
  variant: 'dialog' | 'page';
  onActivate: (position: number) => void;
  onOpen: (item: PaletteItem) => void;
}

export const optionId = (listId: string, position: number) => `${listId}-${position}`;

export function SearchResultList({
  id,
  groups,
  active,
  notes,
  variant,
  onActivate,
  onOpen,
}: SearchResultListProps) {
  let position = 0;
  return (
    <div className={styles.results} data-variant={variant}>
      <div id={id} role="listbox" aria-label="Results" className={styles.list}>
        {groups.map((group) => (
          // biome-ignore lint/a11y/useSemanticElements: there is no element for a group of options.
          <div
            key={group.id}
            role="group"
            aria-labelledby={`${id}-${group.id}`}
            className={group.id === assistantGroupId ? styles.assistant : undefined}
          >
            <div id={`${id}-${group.id}`} className={styles.groupLabel}>
              {group.label}
            </div>
            {group.items.map((item) => {
              const at = position++;
              return (
                <Option
                  key={item.id}
                  id={optionId(id, at)}
                  item={item}
                  active={at === active}
                  onActivate={() => onActivate(at)}
                  onOpen={() => onOpen(item)}
                />
              );
            })}
          </div>
        ))}
      </div>
      {/* A list box may only contain options, so CSS moves this between its groups. */}
      <div role="status" className={styles.notes}>
        {notes.map((note) => (
          <p key={note}>{note}</p>
        ))}
      </div>
    </div>
  );
}

interface OptionProps {
  id: string;
  item: PaletteItem;
  active: boolean;
  onActivate: () => void;
  onOpen: () => void;
}

function Option({ id, item, active, onActivate, onOpen }: OptionProps) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (active) element.current?.scrollIntoView({ block: 'nearest' });
  }, [active]);

  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the text field handles the keys.
    <div
      ref={element}
      id={id}
      role="option"
      tabIndex={-1}
      aria-selected={active}
      className={styles.option}
      onPointerMove={active ? undefined : onActivate}
      onClick={onOpen}
    >
      <PaletteIcon item={item} />
      <span className={styles.label}>{item.label}</span>
      {item.hint && <span className={styles.hint}>{item.hint}</span>}
      {active && <CornerDownLeft className={styles.enter} size={14} aria-hidden="true" />}
    </div>
  );
}
