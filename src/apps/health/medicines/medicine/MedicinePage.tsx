/*
 * Shows the medicine whose uuid is in the address and lets the user change, pause or delete it.
 * `MedicinePage` reads it and chooses the failure text, then `OneMedicine` lays out the sections
 * that suit its kind. The sections and the pause button all save through one `change` function, so
 * their failures end up in the same notice under the header. `DeleteMedicine` asks first, and
 * leaves the page when the deletion is done.
 */
import { Pause, Pencil, Play, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { ApiError } from '#/api/ApiError.ts';
import { editTo } from '#/api/merging.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { useDeleteMedicine, useMedicine, useMedicineChanges, useMedicineDay } from '../client.ts';
import { AsNeededRows } from '../doses/AsNeededRows.tsx';
import { notFoundText } from '../medicineErrorText.ts';
import { PillIcon } from '../PillIcon.tsx';
import { trailTo } from '../paths.ts';
import type { Medicine, MedicineFields, MedicineWithHistory } from '../records.ts';
import rows from '../rows.module.css';
import { useMedicineSheet } from '../useMedicineSheet.ts';
import { MedicineHistory } from './MedicineHistory.tsx';
import styles from './medicine.module.css';
import { StockSection } from './StockSection.tsx';
import { LimitSection, LookSection, RemindersSection, ScheduleSection } from './sections.tsx';

export function MedicinePage() {
  // The hooks below have to run in every render, so a missing parameter becomes an empty text
  // instead of an early return.
  const { uuid = '' } = useParams();
  const read = useMedicine(uuid);
  // A medicine that has loaded stays visible when the connection fails.
  const isKnown = read.data && !(read.error instanceof ApiError && read.error.status === 404);
  // Data from an earlier read can outlast a 404, so having data isn't enough to call the medicine
  // known. Without this distinction, a medicine that was deleted elsewhere would be reported as a
  // failed load.
  const failed = isKnown ? 'Could not load medicines.' : notFoundText;
  return (
    <PageFrame breadcrumbs={trailTo(read.data ? nameWithStrength(read.data) : 'Medicine')}>
      <Loaded read={read} loading="Loading medicine…" failed={failed}>
        {(stored) => <OneMedicine key={stored.uuid} stored={stored} />}
      </Loaded>
    </PageFrame>
  );
}

/**
 * The parent sets the uuid as key, so going from one medicine to another mounts this anew, and no
 * state of the first carries over.
 */
function OneMedicine({ stored }: { stored: MedicineWithHistory }) {
  const toast = useToast();
  const today = useToday();
  const day = useMedicineDay(today);
  const { openForm } = useMedicineSheet();
  const changes = useMedicineChanges(stored);
  // Everything below renders `shown` and not `stored`, and edits start from it too, so a change is
  // made against what the user sees.
  const { shown: medicine } = changes;
  const { name, paused, kind } = medicine;
  // `to` holds only the fields that change, and `editTo` combines them with the shown medicine.
  // `whenSaved` is optional and is called from the callback of the mutation, not at the click.
  const change = (to: Partial<MedicineFields>, whenSaved?: () => void) =>
    changes.mutateForAnswer(editTo<MedicineFields>(medicine, to), () => whenSaved?.());
  // Spread into each section that can edit, so they all get the same medicine and the same way to
  // save.
  const editing = { medicine, change };
  // `paused` is the value from the render that was clicked, in the request as well as in the
  // message: a paused medicine sends false and is reported as 'resumed', even if the page has
  // re-rendered by then.
  const togglePause = () =>
    change({ paused: !paused }, () => toast(`${name} ${paused ? 'resumed' : 'paused'}`));
  return (
    <>
      <header className={styles.header}>
        <PillIcon form={medicine.form} color={medicine.color} size="lg" />
        <div className={rows.words}>
          <h1>{name}</h1>
          <p className={rows.line}>
            {dotted(medicine.strength, medicine.unit.one)}{' '}
            {paused && <Badge variant="muted">Paused</Badge>}
          </p>
        </div>
        <Button variant="ghost" onClick={() => openForm(medicine.uuid)}>
          <Pencil size={16} aria-hidden="true" /> Edit
        </Button>
      </header>
      <HealthSaveFailure stays saving={changes.failures} />
      <div className={rows.columns}>
        <div className={rows.column}>
          {kind === 'as_needed' && (
            <>
              <div className={styles.log}>
                <AsNeededRows medicines={[medicine]} logged={day.data?.as_needed} />
              </div>
              <LimitSection {...editing} />
            </>
          )}
          <StockSection medicine={medicine} today={today} />
          <ScheduleSection medicine={medicine} today={today} />
          {kind === 'scheduled' && <RemindersSection {...editing} />}
        </div>
        <div className={rows.column}>
          <LookSection {...editing} />
          <MedicineHistory medicine={medicine} />
        </div>
      </div>
      <div className={rows.inline}>
        <Button key={String(paused)} variant="ghost" onClick={togglePause}>
          {paused ? <Play size={16} aria-hidden="true" /> : <Pause size={16} aria-hidden="true" />}
          {paused ? 'Resume' : 'Pause'}
        </Button>
        <DeleteMedicine medicine={medicine} />
      </div>
    </>
  );
}

/**
 * The dialog's open state is kept here, since both the trigger and the closing have to set it. A
 * successful deletion doesn't reset it: `leave` goes to another page, which removes the dialog
 * along with this one.
 */
function DeleteMedicine({ medicine: { uuid, name } }: { medicine: Medicine }) {
  const toast = useToast();
  const navigate = useNavigate();
  const [isAsking, setAsking] = useState(false);
  const deleting = useDeleteMedicine(uuid, () => toast(`${name} deleted`));
  // Replaces the history entry, so that the Back button doesn't lead to the page of a deleted
  // medicine.
  const leave = () => navigate('/medicine', { replace: true });
  return (
    <FormDialog
      open={isAsking}
      danger
      title={`Delete ${name}?`}
      description="Its doses and stock history are deleted too."
      submitLabel="Delete"
      saving={deleting}
      failed="Could not delete. Try again."
      onSubmit={() => deleting.mutate(undefined, leave)}
      onClose={() => setAsking(false)}
      trigger={
        <Button variant="ghost" onClick={() => setAsking(true)}>
          <Trash2 size={16} aria-hidden="true" /> Delete
        </Button>
      }
    />
  );
}
