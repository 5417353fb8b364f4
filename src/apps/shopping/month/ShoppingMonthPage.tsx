/*
 * Shows one month in full: its bar, what is planned, what was bought, and a dialog for setting the
 * monthly amount. The month comes from the address, and its read decides whether the page can be
 * shown. The list of all things is a second read that only enriches the rows, so the page doesn't
 * wait for it. Setting the amount goes from the header button through local state to the dialog,
 * which saves for the month on screen.
 */
import { Pencil } from 'lucide-react';
import { useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { monthStart } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { AmountDialog } from '../AmountDialog.tsx';
import { useSetMonthAmount, useShoppingMonth, useShoppingThings } from '../client.ts';
import look from '../look.module.css';
import { currencyOf, formatPrice, formatPriceCents } from '../prices.ts';
import {
  formatQuantityRange,
  isRuledOut,
  lineValues,
  purchaseText,
  type ShoppingMonth,
  type ShoppingThing,
  shoppingMonthName,
  shortDate,
  thingPath,
} from '../records.ts';
import { ThingRow } from '../ThingRow.tsx';
import { MonthBar } from './MonthBar.tsx';

export function ShoppingMonthPage() {
  const [params] = useSearchParams();
  const thisMonth = monthStart(useToday());
  // Without a month in the address, the page shows the current one.
  const month = params.get('month') ?? thisMonth;
  const name = shoppingMonthName(month);
  const read = useShoppingMonth(month);
  // While this is loading or has failed, the array is empty and the rows below use what the month
  // itself contains.
  const things = useShoppingThings().data ?? [];
  // The dialog is mounted only while this is true, so its form is created anew from the month's
  // data each time it opens.
  const [isSetting, setSetting] = useState(false);
  return (
    <PageFrame narrow breadcrumbs={[{ label: 'Shopping', path: '/shopping' }, { label: name }]}>
      <Loaded read={read} loading="Loading the month…" failed="Could not load the month.">
        {(data) => (
          <>
            <PageHeader
              title={name}
              actions={
                <Button variant="link" aria-label="Monthly amount" onClick={() => setSetting(true)}>
                  {data.amount ? formatPrice(data.amount) : 'Set monthly amount'}
                  <Pencil size={14} aria-hidden="true" />
                </Button>
              }
            />
            <MonthBar month={data} />
            <PlannedAndBought month={data} things={things} />
            {isSetting && <MonthAmountDialog month={data} onClose={() => setSetting(false)} />}
          </>
        )}
      </Loaded>
    </PageFrame>
  );
}

function PlannedAndBought({ month, things }: { month: ShoppingMonth; things: ShoppingThing[] }) {
  // Looked up by id for each row, since the month's own entries carry only a few facts about a
  // thing.
  const known = new Map(things.map((thing) => [thing.uuid, thing]));
  return (
    <>
      <section className={look.stack} aria-label="Planned">
        <h2 className={look.heading}>Planned</h2>
        <ul className={look.list}>
          {month.things.map(({ thing_id, title, amount }) => {
            // A thing that isn't in the list still gets a row with its title and amount, and a
            // link to its page.
            const thing = known.get(thing_id);
            return (
              <li key={thing_id}>
                {thing ? (
                  <ThingRow thing={thing} subtitle={plannedSubtitle(thing)} />
                ) : (
                  <Link to={thingPath(thing_id)} className={look.row}>
                    <span className={look.texts}>{title}</span>
                    {formatPrice(amount)}
                  </Link>
                )}
              </li>
            );
          })}
        </ul>
      </section>
      <section className={look.stack} aria-label="Bought">
        <h2 className={look.heading}>Bought</h2>
        <ul className={look.list}>
          {month.purchases.map((purchase) => {
            // Rows are keyed by purchase and not by thing, since a thing can be bought more than
            // once in a month. If the thing isn't in the list, what was bought is shown as plain
            // text without a link.
            const thing = known.get(purchase.thing_id);
            return (
              <li key={purchase.uuid}>
                {thing ? (
                  <ThingRow
                    thing={thing}
                    subtitle={dotted(shortDate(purchase.on), purchaseText(purchase))}
                    paid={purchase.paid ? formatPriceCents(purchase.paid) : undefined}
                  />
                ) : (
                  <span className={look.row}>{purchase.what}</span>
                )}
              </li>
            );
          })}
        </ul>
      </section>
    </>
  );
}

/**
 * The first text that isn't empty wins: the quantity range, then the line values of an exact item,
 * then the picked option, then the first option that isn't ruled out. A need without a quantity
 * and with nothing picked therefore shows its first remaining option. If nothing fits, there is no
 * subtitle.
 */
const plannedSubtitle = (thing: ShoppingThing) =>
  formatQuantityRange(thing) ||
  (thing.kind === 'item' && lineValues(thing)) ||
  thing.options.find(({ picked }) => picked)?.name ||
  thing.options.find((option) => !isRuledOut(option))?.name;

/**
 * The currency comes from the bought total, because the amount may not have been set yet. Closing
 * is handed to the save as its second argument, so that pressing the button doesn't close the
 * dialog by itself.
 */
function MonthAmountDialog({ month, onClose }: { month: ShoppingMonth; onClose: () => void }) {
  const form = useForm({ typed: month.amount?.amount ?? '' });
  const saving = useSetMonthAmount(month, { form });
  return (
    <AmountDialog
      title="Monthly amount"
      label="Amount"
      form={form}
      saving={saving}
      onSave={(amount) => saving.mutate({ amount, currency: currencyOf(month.bought) }, onClose)}
      onClose={onClose}
    />
  );
}
