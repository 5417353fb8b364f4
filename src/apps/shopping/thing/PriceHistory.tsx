/*
 * Shows an option's current price, where it came from and a chart of its readings, with a button
 * for the user's own price. `priceChart` supplies the geometry and the spoken label, and the SVG
 * here just draws them. The price belongs to the option, while the user's own price belongs to the
 * thing and is changed in a dialog that saves through `useSetYourPrice`.
 */
import { useState } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { AmountDialog } from '../AmountDialog.tsx';
import { useSetYourPrice } from '../client.ts';
import look from '../look.module.css';
import { currencyOf, formatPrice, hasFullPrice, priceSourceLabel } from '../prices.ts';
import { type ShoppingOption, type ShoppingThing, shortDate } from '../records.ts';
import styles from './PriceHistory.module.css';
import { priceChart } from './priceChart.ts';

interface PriceHistoryProps {
  thing: ShoppingThing;
  option: ShoppingOption;
}

export function PriceHistory({ thing, option }: PriceHistoryProps) {
  const [isSetting, setSetting] = useState(false);
  const today = useToday();
  // Undefined when no reading is in the chart's currency. The drawing and both dates are then left
  // out, but the button stays, so a price can be set without any history.
  const chart = priceChart(thing, option);
  return (
    <section aria-label="Price">
      {hasFullPrice(option) && <p className={styles.price}>{formatPrice(option.price)}</p>}
      <p className={look.muted}>{priceSourceLabel(option)}</p>
      {!hasFullPrice(option) && thing.no_prices_reason && (
        <p className={look.muted}>{thing.no_prices_reason}</p>
      )}
      {chart && (
        <svg
          className={styles.chart}
          viewBox="0 0 100 84"
          preserveAspectRatio="none"
          role="img"
          aria-label={chart.label}
        >
          {chart.markAt !== undefined && (
            <path className={styles.mark} d={`M0 ${chart.markAt}H100`} />
          )}
          <path className={styles.line} d={chart.path} />
          {/* A line with round caps, since a circle would be stretched with the chart. */}
          <path className={styles.dot} d={`M100 ${chart.newestAt}h0`} />
        </svg>
      )}
      <div className={styles.axis}>
        {chart && <span>{shortDate(chart.from)}</span>}
        <button type="button" onClick={() => setSetting(true)}>
          {thing.your_price ? `your price ${formatPrice(thing.your_price)}` : 'Set your price'}
        </button>
        {chart && <span>{toIsoDate(chart.to) === today ? 'today' : shortDate(chart.to)}</span>}
      </div>
      {isSetting && (
        <YourPriceDialog thing={thing} option={option} onClose={() => setSetting(false)} />
      )}
    </section>
  );
}

/**
 * Mounted just while it is open, so each opening starts a new form from the price of that moment.
 * Saving an amount and clearing it share one mutation, where null means no price, and both close
 * the dialog through the same callback.
 */
function YourPriceDialog({ thing, option, onClose }: PriceHistoryProps & { onClose: () => void }) {
  const form = useForm({ typed: thing.your_price?.amount ?? '' });
  const saving = useSetYourPrice(thing, { form });
  // An existing price of the user keeps its currency, even where the option is priced in another
  // one. The option's currency is used for a first price.
  const currency = currencyOf(thing.your_price ?? option.price);
  return (
    <AmountDialog
      title="Your price"
      label="Your price"
      form={form}
      saving={saving}
      onSave={(amount) => saving.mutate({ amount, currency }, onClose)}
      onClose={onClose}
    >
      {thing.your_price && (
        <div>
          <Button variant="link" busy={saving} onClick={() => saving.mutate(null, onClose)}>
            Clear
          </Button>
        </div>
      )}
    </AmountDialog>
  );
}
