import { ArrowDown, ArrowUp } from 'lucide-react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './MoveButtons.module.css';

export interface MoveButtonsProps<Item> {
  name: string;
  list: readonly Item[];
  index: number;
  /** Called with the list after the item and its neighbour were swapped. */
  onMove: (list: Item[]) => void;
}

export function MoveButtons<Item>({ name, list, index, onMove }: MoveButtonsProps<Item>) {
  const button = (word: string, to: number, Arrow: typeof ArrowUp) => {
    const isBlocked = to < 0 || to >= list.length;
    const moved = () => list.toSpliced(index, 1).toSpliced(to, 0, ...list.slice(index, index + 1));
    return (
      <IconButton
        label={`Move ${name} ${word}`}
        // Not `disabled`, so that the button keeps the focus at the end of the list.
        aria-disabled={isBlocked || undefined}
        onClick={() => isBlocked || onMove(moved())}
      >
        <Arrow size={16} aria-hidden="true" />
      </IconButton>
    );
  };
  return (
    <span className={styles.buttons}>
      {button('up', index - 1, ArrowUp)}
      {button('down', index + 1, ArrowDown)}
    </span>
  );
}
