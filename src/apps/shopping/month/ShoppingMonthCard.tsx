/*
 * Summarizes one month as a link to that month's page, either on its own or as a card below a
 * reply. The month asked for, or else the current one, decides what is read, where the link leads
 * and which name is shown. Until there is data, a paragraph takes the place of the link.
 */
import { ArrowRight } from 'lucide-react';
import { Link } from 'react-router';
import { monthStart } from '#/ui/dates/calendar.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { useRoom } from '#/ui/page/rooms.ts';
import { useShoppingMonth } from '../client.ts';
import look from '../look.module.css';
import { formatPriceWhole } from '../prices.ts';
import { shoppingMonthName } from '../records.ts';
import { MonthBar } from './MonthBar.tsx';
import styles from './ShoppingMonthCard.module.css';

interface ShoppingMonthCardProps {
  /** Defaults to the current month. */
  month?: string;
  /** Whether it is shown below a reply. */
  chat?: boolean;
}

export function ShoppingMonthCard({ month: asked, chat = false }: ShoppingMonthCardProps) {
  const thisMonth = monthStart(useToday());
  const month = asked ?? thisMonth;
  const { data, isError } = useShoppingMonth(month);
  // The placeholder gets this height, or 90 if the room has none, so that what is below moves less
  // when the link replaces it.
  const { height = 90, contents } = useRoom('month');
  // This covers both waiting and failing, and only failing has a text. Once there is data, an
  // error no longer hides it.
  if (!data) {
    return (
      <p className={look.muted} style={{ height }}>
        {isError && 'Could not load the month.'}
      </p>
    );
  }
  const name = shoppingMonthName(month);
  // Stays empty if no amount is set, which is when the invitation to set one appears outside a
  // chat.
  const amount = data.amount && formatPriceWhole(data.amount);
  return (
    <Link
      ref={contents}
      to={`/shopping/month?${new URLSearchParams({ month })}`}
      aria-label={`${name} Shopping`}
      className={classes(styles.link, chat ? look.card : look.stack)}
    >
      <div className={look.spread}>
        <span className={look.texts}>
          <strong>{name}</strong>
          {chat && (
            <span className={look.muted}>{dotted('Shopping', amount && `${amount} a month`)}</span>
          )}
        </span>
        {chat ? (
          <ArrowRight size={16} aria-hidden="true" />
        ) : (
          (amount ?? <span className={look.muted}>Set monthly amount</span>)
        )}
      </div>
      <MonthBar month={data} />
    </Link>
  );
}
