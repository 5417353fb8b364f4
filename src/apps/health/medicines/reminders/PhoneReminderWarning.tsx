import { CalloutLink } from '#/ui/page/CalloutLink.tsx';
import { WarningLinkRow } from '#/ui/widgets/WarningLinkRow.tsx';
import { phoneWarningText } from './phoneChecks.ts';
import { useMedicineReminderStatus } from './phoneReminders.ts';

/** Warns if this phone will not ring as it should. Other devices never have a status. */
export function PhoneReminderWarning({ compact = false }: { compact?: boolean }) {
  const { data: status, isError } = useMedicineReminderStatus();
  const text = isError
    ? 'Could not check this phone’s reminders.'
    : status && phoneWarningText(status);
  if (!text) return null;
  const to = '/medicine/reminders';
  return compact ? (
    <WarningLinkRow title={text} detail="Set up reminders" to={to} />
  ) : (
    <CalloutLink label="Reminders" message={text} action="Set up reminders" to={to} />
  );
}
