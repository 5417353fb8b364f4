/*
 * Turns medicine reminders on or off for this phone and lists the system permissions they depend
 * on. Everything shown follows from the status query: it decides the switch, the checks and the
 * sync notice. Pressing "Allow" runs the matching fix and then reads the status again, so a row
 * changes only when the phone reports the change.
 */
import { Check, TriangleAlert, Watch } from 'lucide-react';
import { useEffect } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { MedicineReminderService } from '#/platform/phoneServices.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useWatchReader } from '../../watch/useWatchReader.ts';
import rows from '../rows.module.css';
import { SwitchRow } from '../SwitchRow.tsx';
import { lastSyncedText, type PhoneCheck, phoneChecks } from './phoneChecks.ts';
import { useMedicineReminderStatus, usePhoneRemindersSwitch } from './phoneReminders.ts';

export function ThisPhoneSection({ service }: { service: MedicineReminderService }) {
  const { notifications } = usePlatform();
  const { data: status, isError, refetch } = useMedicineReminderStatus();
  const turning = usePhoneRemindersSwitch(service);
  const { store: watch, state: watchState } = useWatchReader();
  // Asks for the watch's state once on mount, for the hint below the checks. `void` is needed
  // because an effect may return only a cleanup function.
  useEffect(() => void watch.refresh(), [watch]);

  // The status hook has already narrowed `configured` to the signed-in user, so alarms of another
  // account count as off here and their checks and errors stay hidden.
  const running = status?.configured ? status : undefined;
  const { scheduling } = notifications;
  // Typed by the check ids, so a new check does not compile until it has an entry. An entry may be
  // undefined, as for exact alarms on a platform without `scheduling`; its row then has no button.
  const fixes: Record<PhoneCheck['id'], (() => Promise<unknown>) | undefined> = {
    // Once refused, the system doesn't ask again, so open its settings.
    notifications: () =>
      status?.notifications === 'denied'
        ? service.openSoundSettings('reminder')
        : notifications.request(),
    'exact-alarms': scheduling && (() => scheduling.openExactAlarmSettings()),
    'full-screen': () => service.openFullScreenSettings(),
    battery: () => service.openBatterySettings(),
  };
  // A failed or refused request is swallowed because the refetch tells the outcome either way. If
  // the user is still in the system settings at that point, the status hook reads again on their
  // return.
  const allow = async ({ id }: PhoneCheck) => {
    await fixes[id]?.().catch(() => {});
    await refetch();
  };

  // During a change the switch shows the requested value, `turning.variables`, instead of jumping
  // back to the old status. It stays disabled until a status is known, since on or off would be a
  // guess before that.
  return (
    <SectionCard label="This phone" title="This phone">
      {isError && <ReadFailure>Could not check this phone’s reminders.</ReadFailure>}
      <SaveFailure saving={turning}>
        Could not change reminders on this phone. Try again.
      </SaveFailure>
      <div className={rows.list}>
        <SwitchRow
          label="Remind me on this phone"
          note={running?.lastSyncAt ? lastSyncedText(running.lastSyncAt) : undefined}
          checked={turning.isPending ? turning.variables : running !== undefined}
          disabled={!status || turning.isPending}
          onChange={turning.mutate}
        />
        {running &&
          phoneChecks(running).map((check) => (
            <CheckRow key={check.id} check={check} onAllow={fixes[check.id] && allow} />
          ))}
        {(watchState.allowed.length > 0 || watchState.lastRead) && (
          <div className={rows.row}>
            <Watch size={16} strokeWidth={1.75} aria-hidden="true" />
            Your watch shows reminders only if Ostrel is switched on in the watch app’s notification
            settings.
          </div>
        )}
      </div>
      {running?.lastError && (
        <Notice tone="warning">
          The last sync with the server failed ({running.lastError.replaceAll('_', ' ')}). The phone
          tries again by itself.
        </Notice>
      )}
    </SectionCard>
  );
}

/**
 * `onAllow` is required but may be undefined, so the caller has to decide whether a fix exists.
 */
interface CheckRowProps {
  check: PhoneCheck;
  onAllow: ((check: PhoneCheck) => void) | undefined;
}

/**
 * The button needs both a failing check and a way to fix it. Its label includes the title, as
 * several rows can show the same word "Allow".
 */
function CheckRow({ check, onAllow }: CheckRowProps) {
  const { ok, title, detail } = check;
  const Icon = ok ? Check : TriangleAlert;
  return (
    <div className={rows.row}>
      <Icon size={16} className={ok ? rows.good : rows.warning} aria-hidden="true" />
      <span className={rows.words}>
        {title} {detail && <span className={rows.note}>{detail}</span>}
      </span>
      {!ok && onAllow && (
        <Button size="sm" aria-label={`Allow: ${title}`} onClick={() => onAllow(check)}>
          Allow
        </Button>
      )}
    </div>
  );
}
