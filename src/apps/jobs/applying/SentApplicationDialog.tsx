/*
 * Shows a sent application read-only, from the stored `sent` record and not from the role's
 * present application, which may have changed since. It reuses the parts of the apply page with
 * `sent` set, which removes copy buttons and character counts. The CV opens in a second dialog on
 * top.
 */
import { useState } from 'react';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import look from '../jobs.module.css';
import type { JobRole, SentApplication } from '../records.ts';
import { formatShortDate } from '../texts.ts';
import { ApplicationLink, ApplicationQuestions, EmailText } from './ApplicationParts.tsx';
import { applicationLink, appliedByText, senderOf } from './application.ts';
import { CvViewerDialog } from './CvViewerDialog.tsx';
import { RoleFileCard } from './RoleFileCard.tsx';

interface SentApplicationDialogProps {
  /**
   * Only gives the company's name and the role for the CV viewer; what was sent comes from `sent`.
   */
  job: JobRole;
  sent: SentApplication;
  onClose: () => void;
}

/** Exactly what was sent. */
export function SentApplicationDialog({ job, sent, onClose }: SentApplicationDialogProps) {
  // Whether the CV viewer is open. A flag is enough, as there is at most one CV.
  const [viewing, setViewing] = useState(false);
  const byEmail = sent.channel === 'email';
  // Null if a form's address is unusable, and then the line is left out. For an email it is a mail
  // link that holds the sent text again, shown as the address.
  const link = applicationLink(sent);
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent title={appliedByText(sent.channel)} sheet="tall">
        <div className={classes(look.text, forms.formStack)}>
          <p className={look.subtle}>
            {formatShortDate(sent.sent_at)} · by {senderOf(sent)}
          </p>
          {link && (
            <ApplicationLink href={link} className={look.link}>
              {byEmail ? sent.email_address : `${job.company_name} careers page`}
            </ApplicationLink>
          )}
          {byEmail && (
            <p className={look.tight}>
              <span className={look.subtle}>Subject</span> {sent.email_subject}
            </p>
          )}
          {sent.cv && <RoleFileCard file={sent.cv} sent onOpen={() => setViewing(true)} />}
          <ApplicationQuestions questions={sent.questions} sent />
          {byEmail && sent.materials_md && <EmailText text={sent.materials_md} sent />}
        </div>
        {viewing && sent.cv && (
          <CvViewerDialog job={job} file={sent.cv} onClose={() => setViewing(false)} />
        )}
      </DialogContent>
    </Dialog>
  );
}
