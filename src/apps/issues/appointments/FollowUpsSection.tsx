/*
 * Lists what came out of a visit and offers a button for each kind of follow-up that can be added.
 * Pressing one stores its offer in state, which opens the dialog with the title and kind of that
 * offer. The dialog saves through the client code, and closing it clears the offer again.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import type { FollowUpKind, Issue } from '../records.ts';
import { useAddFollowUp, useFollowUps } from './client.ts';

interface Offer {
  kind: FollowUpKind;
  label: string;
}

/**
 * The kinds here are the ones sent when adding. The label serves both as the text of the button
 * and as the title of the dialog.
 */
const visitFollowUpKinds: Offer[] = [
  { kind: 'next_visit', label: 'For the next visit' },
  { kind: 'doctor', label: 'See another doctor' },
  { kind: 'task', label: 'Something to do' },
];

/**
 * The keys are kinds as they are read back, which differ from those sent: an item added as
 * "next_visit" is listed as "next_visit_item". A kind not found here, such as "task", is shown as
 * "Something to do".
 */
const shownKinds = new Map([
  ['doctor', 'New appointment · to book'],
  ['next_visit_item', 'For the next visit'],
]);

/**
 * Entries whose origin is "next_visit" are left out of the list, while items noted for that visit
 * stay in it. An entry without an identifier is inert, since its link would have no issue to lead
 * to.
 */
export function FollowUpsSection({ issue }: { issue: Issue }) {
  const read = useFollowUps(issue);
  // Undefined means that no dialog is open.
  const [adding, setAdding] = useState<Offer>();
  return (
    <section className={look.stack} aria-label="From this visit">
      <h2 className={look.heading}>From this visit</h2>
      <Loaded read={read} loading={null} failed="Could not load follow-ups.">
        {(followUps) => (
          <ul className={look.list}>
            {followUps
              .filter(({ origin_kind }) => origin_kind !== 'next_visit')
              .map((followUp) => (
                <li key={followUp.id} className={look.row} inert={!followUp.identifier}>
                  <IssueLink issue={followUp} className={look.fills} />
                  <span className={look.small}>
                    {shownKinds.get(followUp.origin_kind) ?? 'Something to do'}
                  </span>
                </li>
              ))}
          </ul>
        )}
      </Loaded>
      <div className={look.controls}>
        {visitFollowUpKinds.map((offer) => (
          <Button key={offer.kind} variant="ghost" size="sm" onClick={() => setAdding(offer)}>
            <Plus size={14} aria-hidden="true" />
            {offer.label}
          </Button>
        ))}
      </div>
      {adding && (
        <AddFollowUpDialog issue={issue} {...adding} onClose={() => setAdding(undefined)} />
      )}
    </section>
  );
}

function AddFollowUpDialog({
  issue,
  kind,
  label,
  onClose,
}: Offer & { issue: Issue; onClose: () => void }) {
  // The kind is part of the key, so text typed for another doctor doesn't turn up in the dialog
  // for the next visit.
  const form = useForm({ name: '' }, { keptAs: `${kind} from issue ${issue.id}` });
  // Only the trimmed name is checked and sent. The field keeps showing the draft as typed, or a
  // space between two words could not be entered.
  const name = form.draft.name.trim();
  const adding = useAddFollowUp(issue, { form });
  return (
    <FormDialog
      open
      title={label}
      submitLabel="Add follow-up"
      canSubmit={name !== ''}
      saving={adding}
      failed="Could not add follow-up."
      onSubmit={() => adding.mutate({ kind, name }, onClose)}
      onClose={onClose}
    >
      <TextInput
        autoFocus
        label="Name"
        maxLength={255}
        value={form.draft.name}
        onChange={(typed) => form.change({ name: typed })}
      />
    </FormDialog>
  );
}
