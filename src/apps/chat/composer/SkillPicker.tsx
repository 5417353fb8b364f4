/*
 * Shows the skills that match the typed text as a grouped list box beside the composer. The
 * typeahead owns the matches and the active option, and the keys are handled in the text box,
 * which keeps the focus; this component only draws, positions and scrolls the list. It first
 * measures its parent to choose a side and height, and only then scrolls to the active option.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { skillDescriptionText } from '../skills/records.ts';
import styles from './SkillPicker.module.css';
import type { SkillTypeahead } from './useSkillTypeahead.ts';

/** Opens above its parent element, or below it if there is little space. */
export function SkillPicker({ typeahead }: { typeahead: SkillTypeahead }) {
  const { id, groups, active, optionId, pick } = typeahead;
  const list = useRef<HTMLDivElement>(null);
  const [place, setPlace] = useState<ReturnType<typeof placeBeside>>();
  // Measured before the browser paints, so the list isn't seen to jump. It runs once per opening:
  // a later resize doesn't move the list.
  useLayoutEffect(() => {
    const composer = list.current?.parentElement;
    if (composer) setPlace(placeBeside(composer));
  }, []);

  const activeId = active && optionId(active);
  // The focus stays in the text box, so the browser doesn't scroll to the option by itself. Before
  // `place` is set the list has no height limit, and scrolling would be of no use.
  useEffect(() => {
    if (activeId && place) document.getElementById(activeId)?.scrollIntoView({ block: 'nearest' });
  }, [activeId, place]);

  return (
    <div
      ref={list}
      id={id}
      className={styles.picker}
      role="listbox"
      aria-label="Skills"
      data-side={place?.side}
      style={{ maxHeight: place?.maxHeight }}
      tabIndex={-1}
      onMouseDown={(event) => event.preventDefault()}
    >
      {groups.map((group) => (
        // biome-ignore lint/a11y/useSemanticElements: a list box contains groups, not fieldsets
        <div key={group.id} role="group" aria-label={group.label}>
          <div className={styles.app} aria-hidden="true">
            {group.label}
          </div>
          {group.skills.map((skill) => (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the text box handles the keys
            <div
              key={skill.name}
              id={optionId(skill)}
              className={styles.option}
              role="option"
              aria-selected={skill === active}
              tabIndex={-1}
              onClick={() => pick(skill)}
            >
              <span className={styles.title}>{skill.title}</span>
              <span className={styles.description}>{skillDescriptionText(skill.description)}</span>
            </div>
          ))}
        </div>
      ))}
      {groups.length === 0 && (
        <div
          className={styles.nothing}
          role="option"
          aria-selected={false}
          aria-disabled
          tabIndex={-1}
        >
          No matching skills
        </div>
      )}
    </div>
  );
}

/**
 * Leaves 16px free at the header and at the window's edge. With a header ending at 56, a composer
 * from 700 to 780 and a window of 800, there is room for 628 above and 4 below, so it opens above
 * with a height of 400, half the window.
 */
function placeBeside(composer: Element) {
  const { top, bottom } = composer.getBoundingClientRect();
  const headerEnd = document.querySelector('header')?.getBoundingClientRect().bottom ?? 0;
  const room = { above: top - headerEnd - 16, below: window.innerHeight - bottom - 16 };
  const side = room.above < 240 && room.below > room.above ? 'below' : 'above';
  // At least 160, even where there is less room, so that some options remain visible.
  return { side, maxHeight: Math.max(160, Math.min(room[side], window.innerHeight / 2)) };
}
