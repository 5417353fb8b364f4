/*
 * Lays out the research for a need in two parts: its requirements at the side, and its options
 * with a button for adding one. The ruled-out options are picked out once, and both the heading's
 * count and the side list use that result. On a wide screen they get a list of their own below the
 * requirements. Adding is left to the parent through `onAdd`, which opens the dialog there.
 */
import { Plus } from 'lucide-react';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import look from '../look.module.css';
import { OptionList } from '../options/OptionList.tsx';
import { isRuledOut, type ShoppingOption, type ShoppingThing } from '../records.ts';
import styles from './NeedResearch.module.css';
import { ThingLines } from './ThingLines.tsx';

/** The requirements of a need, next to the options found for it. */
export function NeedResearch({ thing, onAdd }: { thing: ShoppingThing; onAdd: () => void }) {
  const isWide = useWideScreen();
  // The heading counts just the options still in the running: 7 options with 2 ruled out show 5.
  // `OptionList` gets the whole thing, not this filtered list.
  const ruledOut = thing.options.filter(isRuledOut);
  return (
    <div className={styles.columns}>
      <div className={styles.side}>
        <section className={look.stack} aria-label="It must be">
          <h2 className={look.heading}>It must be</h2>
          <ThingLines thing={thing} />
          {thing.lines.length + thing.not_like.length === 0 && (
            <p className={look.muted}>Nothing in particular yet.</p>
          )}
        </section>
        {isWide && ruledOut.length > 0 && <RuledOutList options={ruledOut} />}
      </div>
      <section className={look.stack} aria-label="Options">
        <div className={look.spread}>
          <h2 className={look.heading}>
            Options <span className={look.count}>{thing.options.length - ruledOut.length}</span>
          </h2>
          <Button variant="link" size="sm" onClick={onAdd}>
            <Plus size={16} aria-hidden="true" />
            Add
          </Button>
        </div>
        <OptionList thing={thing} ruledOnPhone />
      </section>
    </div>
  );
}

/**
 * Mounted on wide screens when there is at least one ruled-out option, so it has no text for an
 * empty list. The cross is hidden from screen readers because the section's label already says
 * what the list holds.
 */
function RuledOutList({ options }: { options: ShoppingOption[] }) {
  return (
    <section className={look.stack} aria-label="Ruled out">
      <h2 className={look.heading}>
        Ruled out <span className={look.count}>{options.length}</span>
      </h2>
      {options.map(({ uuid, name, ruled_out_reason }) => (
        <p key={uuid} className={look.muted}>
          <span className={styles.cross} aria-hidden="true">
            ×{' '}
          </span>
          {dotted(name, ruled_out_reason)}
        </p>
      ))}
    </section>
  );
}
