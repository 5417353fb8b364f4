/*
 * Shows the month's budget as a bar with a legend, and swaps in a small form to change it. The
 * card owns the read and the open state of the form; `budgetSummary` turns the budget into the
 * numbers that the bar draws. The form sends its change through its own mutation and reports back
 * only by closing.
 */
import { type FormEvent, useId, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { SegmentMark, StackedBar } from '#/ui/charts/StackedBar.tsx';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { numberProblem } from '#/ui/fields/numberRange.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Text } from '#/ui/kit/Text.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { euroText, formatEuro, parseTwoDecimals, sumEuros } from '../amounts.ts';
import { monthNameOf } from '../days.ts';
import styles from './BudgetCard.module.css';
import { useBudget, useSetMonthlyBudget } from './client.ts';
import { type BudgetSummary, budgetSummary, type MonthlyBudget } from './records.ts';

/** This month's budget, with the amounts spent and planned. */
export function BudgetCard() {
  const read = useBudget();
  const [isChanging, setChanging] = useState(false);
  const opener = useRef<HTMLButtonElement>(null);
  // Before the budget has loaded this is `Number(undefined)`, which is NaN and so not above 0. A
  // budget of 0 also counts as not set, so the button then reads "Set budget".
  const isSet = Number(read.data?.amount) > 0;
  const close = () => {
    // The opener is not rendered while the form is open. Flushing puts it back into the page at
    // once, so that the ref is filled when it gets the focus; without this, the focus call would
    // find null.
    flushSync(() => setChanging(false));
    opener.current?.focus();
  };

  return (
    <SectionCard
      title={`${read.data ? monthNameOf(read.data.month) : 'Monthly'} budget`}
      titleId={useId()}
      action={
        read.data &&
        !isChanging && (
          <button
            ref={opener}
            type="button"
            className={forms.linkButton}
            onClick={() => setChanging(true)}
          >
            {isSet ? 'Change' : 'Set budget'}
          </button>
        )
      }
    >
      <Loaded read={read} loading="Loading budget…" failed="Could not load this month's budget.">
        {(budget) => (
          <>
            {isChanging && <BudgetForm budget={budget} onClose={close} />}
            <BudgetBar {...budgetSummary(budget)} />
            <Text size="sm" color="subtle">
              {isSet && `${formatEuro(budget.amount)} this month. `}
              Spent counts completed trips; planned counts open lists.
            </Text>
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}

/**
 * Checks the amount in two stages: text that doesn't parse disables the button, and a number
 * outside the range or step is reported by the browser on submit.
 */
function BudgetForm({ budget, onClose }: { budget: MonthlyBudget; onClose: () => void }) {
  const form = useForm({ amount: euroText(budget.amount) });
  const { draft, change } = form;
  const box = useRef<HTMLInputElement>(null);
  const saving = useSetMonthlyBudget(budget, { form });
  const amount = parseTwoDecimals(draft.amount);

  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (amount === null) return;
    // The rule is set as a custom message because the field holds free text, which has no min, max
    // or step of its own. An empty string marks the field as valid, so `reportValidity` returns
    // true and the save goes ahead.
    box.current?.setCustomValidity(
      numberProblem(String(amount), { min: 0, max: 1_000_000, step: 10 }) ?? '',
    );
    if (box.current?.reportValidity()) saving.mutate({ amount: euroText(amount) }, onClose);
  };
  const type = (text: string) => {
    // A custom message left in place would make the browser block the next submit before `submit`
    // runs, so even a corrected amount could not be saved.
    box.current?.setCustomValidity('');
    change({ amount: text });
  };

  return (
    <>
      <form className={styles.form} onSubmit={submit}>
        <FormField label="Budget €">
          <NumberInput
            ref={box}
            autoFocus
            size="sm"
            aria-label="Monthly budget in euro"
            value={draft.amount}
            onChange={type}
          />
        </FormField>
        <Button type="submit" size="sm" disabled={amount === null} loading={saving}>
          Save
        </Button>
        <CancelButton form={form} size="sm" onClose={onClose} />
      </form>
      <SaveFailure saving={saving}>Could not save the budget.</SaveFailure>
    </>
  );
}

function BudgetBar({ budget, spent, planned, left }: BudgetSummary) {
  // Exactly 0 left is not over budget.
  const isOver = left < 0;
  // The bar and the legend share these two segments, so their colours and amounts agree. The
  // remainder has no segment; it is added to the legend as a last entry.
  const segments = [
    { name: 'spent', value: spent, color: isOver ? 'var(--color-danger)' : 'var(--color-primary)' },
    {
      name: 'planned',
      value: planned,
      color: 'color-mix(in srgb, var(--color-primary) 40%, transparent)',
    },
  ];
  // The meter's value is capped at its maximum, as ARIA expects. With 80 spent and 40 planned of
  // 100 it reports 100, not 120, while the value text still names the full 80 and 40.
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: the native meter has only one segment. */}
      <div
        role="meter"
        aria-label="Budget used"
        aria-valuemin={0}
        aria-valuemax={budget}
        aria-valuenow={Math.min(sumEuros([spent, planned]), budget)}
        aria-valuetext={`${formatEuro(spent)} spent and ${formatEuro(planned)} planned of ${formatEuro(budget)}`}
      >
        <StackedBar segments={segments} total={budget} />
      </div>
      <ul className={styles.legend}>
        {segments.map(({ name, value, color }) => (
          <li key={name}>
            <strong>{formatEuro(value)}</strong>{' '}
            <span>
              <SegmentMark color={color} />
              {name}
            </span>
          </li>
        ))}
        <li className={isOver ? styles.over : undefined}>
          <strong>{formatEuro(left)}</strong> <span>{isOver ? 'over budget' : 'left'}</span>
        </li>
      </ul>
    </>
  );
}
