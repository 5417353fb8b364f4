import { useToday } from '#/ui/dates/useNow.ts';
import { Badge } from '#/ui/kit/Badge.tsx';
import { describeExpiry } from './days.ts';

const variants = { expired: 'danger', urgent: 'danger', soon: 'warning', fine: 'muted' } as const;

/** How long a food keeps. Renders nothing without a date. */
export function ExpiryBadge({ date }: { date: string | null | undefined }) {
  const { tone, label } = describeExpiry(date, useToday());
  return tone === 'none' ? null : (
    <Badge variant={variants[tone]} size="sm">
      {label}
    </Badge>
  );
}
