import { useEffect, useState } from 'react';
import { Base, FetchFailure, fetchBase, type MenuContent, MenuPopup } from './menuBase.tsx';

export interface RowMenuProps extends MenuContent {
  /** "Actions for Flowers" */
  label: string;
  /** The row that the menu belongs to; null while it is closed. */
  row: HTMLElement | null;
  onClose: () => void;
}

/**
 * A `Menu` without a button: its row opens it, by a long press or a click that wasn't a swipe. Render
 * it beside the row: inside, the row would also receive the presses on its items.
 */
export function RowMenu({ row, ...menu }: RowMenuProps) {
  return row && <OpenedRowMenu row={row} {...menu} />;
}

function OpenedRowMenu({ label, row, onClose, ...content }: RowMenuProps & { row: HTMLElement }) {
  const [state, setState] = useState(Base ? 'here' : 'fetching');
  useEffect(() => {
    fetchBase().then(
      () => setState('here'),
      () => setState('failed'),
    );
  }, []);

  useEffect(ignoreLiftingFinger, []);

  const close = () => {
    // Immediately, because a dialog opened by the menu returns the focus to where it was.
    const control = row.matches(controls) ? row : row.querySelector<HTMLElement>(controls);
    control?.focus({ preventScroll: true });
    onClose();
  };

  if (state === 'fetching') return null;
  if (state === 'failed') return <FetchFailure onClose={onClose} />;
  return (
    <Base.Root open onOpenChange={(open) => open || close()}>
      <MenuPopup {...content} anchor={row} aria-label={label} finalFocus={false} />
    </Base.Root>
  );
}

/** The finger of a long press is still down; lifting it would count as a press outside the menu. */
function ignoreLiftingFinger(): () => void {
  const opening = new AbortController();
  const options = { capture: true, signal: opening.signal };
  const ignore = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener('mousedown', ignore, options);
  window.addEventListener('pointerdown', () => opening.abort(), options);
  return () => opening.abort();
}

const controls = 'a[href], button';
