/*
 * Shows one cooked dish, chosen by the id in the address: a header with actions, its portions and
 * facts, and its history. A single read feeds all three sections, so they describe the same state
 * of the dish. Eating and throwing away go through the stock dialogs that the header sets up,
 * while deleting has its own confirmation and then leads back to the stock page.
 */
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { unreadText } from '../client.ts';
import { formatShortDay, formatShortDayTime } from '../days.ts';
import { ExpiryBadge } from '../ExpiryBadge.tsx';
import { placeLabel } from '../records.ts';
import { useDeletePreparedFood, usePreparedFood } from './client.ts';
import type { CookedFoodDialogProps } from './cookedFoodDialogs.tsx';
import {
  isInStock,
  newestFirst,
  type PreparedFood,
  type PreparedFoodActivity,
  preparedFoodStatusLabels,
} from './records.ts';
import styles from './stock.module.css';
import { useStockDialogs } from './useStockDialogs.tsx';

/**
 * Used for the breadcrumb, the back link and the page to go to after a deletion.
 */
const stockPage = '/grocery/inventory';
/**
 * Limits how many marks are drawn for large dishes. A dish of 40 portions gets 24 marks, while the
 * label of the image still names the full counts.
 */
const mostMarks = 24;

/** A cooked dish: its portions, and what happened to them. */
export function PreparedFoodPage() {
  // React Router types a parameter as possibly undefined. The default gives the hook below a
  // string on every render, as hooks can't be skipped conditionally.
  const { preparedFoodId = '' } = useParams();
  // The breadcrumbs are drawn outside `Loaded`, before there may be any data, so they read the
  // name optionally and show "Cooked food" until it is known.
  const read = usePreparedFood(preparedFoodId);
  return (
    <PageFrame
      narrow
      breadcrumbs={[
        { label: 'Stock', path: stockPage },
        { label: read.data?.name ?? 'Cooked food' },
      ]}
    >
      <Loaded
        read={read}
        loading="Loading…"
        failed={unreadText('This cooked food could not be found.', read)}
      >
        {(food) => (
          <>
            <Header key={food.id} food={food} />
            <Portions food={food} />
            <Activities activities={food.activities} />
          </>
        )}
      </Loaded>
    </PageFrame>
  );
}

/**
 * The page gives this a key of the dish id. Going straight from one dish to another therefore
 * mounts a new header, and an open delete confirmation can't carry over to a dish the user didn't
 * choose.
 */
function Header({ food }: { food: PreparedFood }) {
  // `element` has to stay in the rendered output, as it holds what `dialogs` opens.
  const { dialogs, element } = useStockDialogs();
  const [isDeleting, setDeleting] = useState(false);
  // Decides which actions are offered. With 0 of 4 portions left, or a dish that is no longer in
  // stock, the eat and throw away buttons disappear and only deleting the record remains.
  const { remaining_portions: left, total_portions: total } = food;
  return (
    <>
      <PageHeader
        back={{ to: stockPage, label: 'Stock' }}
        eyebrow="Cooked food"
        title={food.name}
        summary={`${left} of ${plural(total, 'portion')} left · ${placeLabel(food.location)}`}
        actions={
          <>
            {isInStock(food) && left > 0 && (
              <>
                <Button size="sm" onClick={() => dialogs.openCooked('eat', food)}>
                  Eat portions
                </Button>
                <Button
                  size="sm"
                  variant="ghost"
                  onClick={() => dialogs.openCooked('discard', food)}
                >
                  Throw away the rest
                </Button>
              </>
            )}
            <IconButton label="Delete record" onClick={() => setDeleting(true)}>
              <Trash2 size={18} aria-hidden="true" />
            </IconButton>
          </>
        }
      />
      {element}
      {isDeleting && <DeleteDialog food={food} onClose={() => setDeleting(false)} />}
    </>
  );
}

/**
 * The marks carry no text of their own, so the wrapper has the image role and a label that says
 * how many portions are left. A status without an entry in the label table is shown as its raw
 * value instead of an empty badge.
 */
function Portions({ food }: { food: PreparedFood }) {
  const { remaining_portions: left, total_portions: total, status, expires_at, notes } = food;
  // Marks are numbered from 0, and those below `left` get the "left" style. With 6 portions of
  // which 2 are left, marks 0 to 5 are drawn, and 0 and 1 are styled as left.
  const marks = Array.from({ length: Math.min(total, mostMarks) }, (_, index) => index);
  return (
    <SectionCard title="Portions" label="Portions">
      <div role="img" className={styles.portions} aria-label={`${left} of ${total} portions left`}>
        {marks.map((mark) => (
          <span key={mark} className={mark < left ? styles.left : undefined} />
        ))}
      </div>
      <dl className={styles.facts}>
        <dt>Status</dt>
        <dd>
          <Badge size="sm" variant={isInStock(food) ? 'success' : 'muted'}>
            {preparedFoodStatusLabels[status] ?? status}
          </Badge>
        </dd>
        <dt>Cooked</dt>
        <dd>{formatShortDay(food.prepared_at)}</dd>
        <dt>Eat by</dt>
        <dd>{expires_at ? <ExpiryBadge date={expires_at} /> : 'No date'}</dd>
        {notes && (
          <>
            <dt>Note</dt>
            <dd>{notes}</dd>
          </>
        )}
      </dl>
    </SectionCard>
  );
}

/**
 * Only "consumed" is worded as "Ate"; every other activity type reads as "Threw away", so a new
 * type would need its own wording here. Sorting is left to `newestFirst`, and the order of the
 * incoming array doesn't have to be prepared by the caller.
 */
function Activities({ activities }: { activities: PreparedFoodActivity[] }) {
  return (
    <SectionCard title="History" label="History" flush={activities.length > 0}>
      {activities.length ? (
        <ul>
          {newestFirst(activities).map(({ id, activity_type, portions, notes, occurred_at }) => (
            <li key={id} className={rows.sectionRow}>
              <div className={rows.sectionRowMain}>
                {activity_type === 'consumed' ? 'Ate' : 'Threw away'} {plural(portions, 'portion')}
                {notes && <span className={rows.sectionRowMeta}>{notes}</span>}
              </div>
              <time className={styles.figure} dateTime={occurred_at}>
                {formatShortDayTime(occurred_at)}
              </time>
            </li>
          ))}
        </ul>
      ) : (
        <p className={rows.sectionEmpty}>No portions eaten or thrown away yet.</p>
      )}
    </SectionCard>
  );
}

/**
 * Mounted only while the user is being asked, so each opening starts with a fresh mutation and
 * shows no failure from an earlier attempt.
 */
function DeleteDialog({ food, onClose }: CookedFoodDialogProps) {
  const navigate = useNavigate();
  const deleting = useDeletePreparedFood(food.id);
  // Replaces the current history entry, so that the Back button doesn't return to the page of a
  // dish that has just been deleted. It is handed to `mutate` as the second argument; the first is
  // undefined because the hook already has the id.
  const leave = () => navigate(stockPage, { replace: true });
  return (
    <ConfirmDialog
      title={`Delete ${food.name}?`}
      cancelLabel="Keep it"
      saving={deleting}
      failureText="Could not delete this record. Try again."
      onConfirm={() => deleting.mutate(undefined, leave)}
      onClose={onClose}
    >
      Deletes this record and its history. To record food as thrown away, use Throw away instead.
    </ConfirmDialog>
  );
}
