/*
 * Lists the medicines in use with a number field for each, and saves a count while it is being
 * typed. The page filters the loaded medicines, and each row then keeps its own typed text and its
 * own save, so a failure in one row leaves the others alone. A row shows the typed text first,
 * then a count that failed to save, then the stored stock.
 */
import { Pill } from 'lucide-react';
import { useId, useState } from 'react';
import { useToday } from '#/ui/dates/useNow.ts';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { parseCount } from '../amounts.ts';
import { useCorrectCount, useMedicines } from '../client.ts';
import { PillIcon } from '../PillIcon.tsx';
import { trailTo } from '../paths.ts';
import type { Medicine } from '../records.ts';
import rows from '../rows.module.css';
import { dailyTotalText, daysText } from '../scheduleTexts.ts';
import { typedStock } from './stockTexts.ts';

/** For counting along the shelf: the stock of every medicine in use. */
export function MedicineCountPage() {
  const today = useToday();
  // Dates are compared as text, which works for the year-month-day form. A medicine that ends
  // today is still in use.
  const isInUse = ({ paused, ends_on }: Medicine) => !paused && (!ends_on || ends_on >= today);
  return (
    <PageFrame narrow breadcrumbs={trailTo('Count what is left')}>
      <Loaded
        read={useMedicines()}
        loading="Loading medicines…"
        failed="Could not load medicines."
        canRetry
      >
        {(medicines) =>
          !medicines.some(isInUse) ? (
            <EmptyState icon={Pill} title="Nothing to count">
              Medicines that you are taking are listed here.
            </EmptyState>
          ) : (
            <>
              <p className={rows.line}>
                Each count saves as you type. Leave blank for Not counted.
              </p>
              <ul className={rows.list}>
                {medicines.filter(isInUse).map((medicine) => (
                  <CountRow key={medicine.uuid} medicine={medicine} />
                ))}
              </ul>
            </>
          )
        }
      </Loaded>
    </PageFrame>
  );
}

function CountRow({ medicine }: { medicine: Medicine }) {
  // Undefined means that nobody is typing, and the field follows the stored stock. An empty string
  // is different: the user has cleared the field. Leaving the field resets this to undefined, but
  // only if the text is valid, so a wrong entry stays visible with its message.
  const [typed, setTyped] = useState<string>();
  const counting = useCorrectCount(medicine);
  const problemId = useId();
  const isWrong = typed !== undefined && !isCountOrBlank(typed);
  // After a failed save the field shows the count that was sent. Otherwise it would fall back to
  // the old stock on blur, and the user's entry would seem lost.
  const counted = counting.error ? counting.variables.to : medicine;
  const type = (text: string) => {
    setTyped(text);
    // Each valid keystroke is a save of its own: typing 12 sends 1 and then 12. Text that is not a
    // count stays in the field and is not sent.
    if (isCountOrBlank(text))
      counting.mutate({ from: { stock: medicine.stock }, to: { stock: parseCount(text) } });
  };
  return (
    <li>
      <div className={rows.row}>
        <PillIcon form={medicine.form} color={medicine.color} />
        <span className={rows.words}>
          <strong className={rows.name}>{medicine.name}</strong>
          <span className={rows.note}>
            {dailyTotalText(medicine) ??
              (medicine.kind === 'scheduled' ? daysText(medicine.days) : 'As needed')}
          </span>
          {isWrong && (
            <span id={problemId} role="alert" className={rows.problem}>
              Enter a count in quarter steps; halves are fine.
            </span>
          )}
        </span>
        <div className={rows.number}>
          <NumberInput
            aria-label={`${medicine.name} tablets left`}
            aria-describedby={isWrong ? problemId : undefined}
            placeholder="–"
            error={isWrong}
            value={typed ?? typedStock(counted)}
            onChange={type}
            onBlur={() => isWrong || setTyped(undefined)}
          />
        </div>
      </div>
      <SaveFailure saving={counting}>Could not save. Try again.</SaveFailure>
    </li>
  );
}

/**
 * A null from parseCount marks text that is not a count, so a blank field has to be accepted
 * before parsing.
 */
const isCountOrBlank = (text: string) => text.trim() === '' || parseCount(text) !== null;
