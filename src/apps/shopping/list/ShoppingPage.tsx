/*
 * Builds the start page of Shopping from one read of the things, which feeds both the waiting
 * questions and the list. The questions get an empty array until the data is there, while the list
 * waits inside Loaded. From there the things are grouped by stage, and each group is rendered row
 * by row in growing portions. The month card does its own reading, so it doesn't depend on the
 * things.
 */
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { WaitingQuestions } from '../buying/WaitingQuestions.tsx';
import { useShoppingThings } from '../client.ts';
import { Fold } from '../Fold.tsx';
import look from '../look.module.css';
import { ShoppingMonthCard } from '../month/ShoppingMonthCard.tsx';
import { type ShoppingThing, type ThingStage, thingStageLabels } from '../records.ts';
import { ThingRow } from '../ThingRow.tsx';
import { ShoppingAddBox } from './ShoppingAddBox.tsx';

export function ShoppingPage() {
  const read = useShoppingThings();
  return (
    <PageFrame narrow breadcrumbs={[{ label: 'Shopping', path: '/shopping' }]}>
      <h1 className="visuallyHidden">Shopping</h1>
      <ShoppingAddBox />
      {/* They come later than what is below them. */}
      <KeptRoom name="questions" isWaiting={!read.data}>
        <WaitingQuestions things={read.data ?? []} />
      </KeptRoom>
      <ShoppingMonthCard />
      <Loaded read={read} loading="Loading Shopping…" failed="Could not load Shopping." canRetry>
        {(things) => <ThingsByStage things={things} />}
      </Loaded>
    </PageFrame>
  );
}

function ThingsByStage({ things }: { things: ShoppingThing[] }) {
  // Bought is taken out so that it can go last and into a fold. The remaining stages get open
  // sections in the fixed order below, and a stage with no things gets no heading.
  const { bought, ...open } = groupThingsByStage(things);
  return (
    <>
      {(['looking', 'ready', 'later'] as const).map(
        (stage) =>
          open[stage].length > 0 && (
            <section key={stage} className={look.stack} aria-label={thingStageLabels[stage]}>
              <h2 className={look.heading}>
                {thingStageLabels[stage]} <span className={look.count}>{open[stage].length}</span>
              </h2>
              <ThingRows things={open[stage]} />
            </section>
          ),
      )}
      {bought.length > 0 && (
        <Fold label="Bought" count={bought.length}>
          <ThingRows things={bought} />
        </Fold>
      )}
    </>
  );
}

/**
 * A thing without a stage counts as looking, so it still shows up. Filtering keeps the order of
 * the input within each stage.
 */
function groupThingsByStage(things: ShoppingThing[]) {
  const of = (stage: ThingStage) => things.filter((thing) => (thing.stage ?? 'looking') === stage);
  return { looking: of('looking'), ready: of('ready'), later: of('later'), bought: of('bought') };
}

/**
 * Each group has its own growing list, so a long one doesn't hold back the rows of the others.
 */
function ThingRows({ things }: { things: ShoppingThing[] }) {
  // Fewer per frame than usual, since each row has a picture.
  const { shown, part, end } = useGrowingList(things.length, { step: 8 });
  return (
    <div>
      <ul className={look.list}>
        {things.slice(0, shown).map((thing) => (
          <li key={thing.uuid} className={part}>
            <ThingRow thing={thing} />
          </li>
        ))}
      </ul>
      {end}
    </div>
  );
}
