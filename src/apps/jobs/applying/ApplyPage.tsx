/*
 * Shows a prepared application for checking and lets the user start sending it. `ApplyPage` reads
 * the role named in the address and hands it, once loaded, to `ApplicationView`. That view splits
 * by channel: an email gets its address, subject and text with a button that writes it, while
 * everything else is treated as a form, with questions to copy and a button that opens it. Nothing
 * here records that the application was sent.
 */
import { ExternalLink, FileText, Mail } from 'lucide-react';
import { useState } from 'react';
import { useParams } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PinnedFooter } from '#/ui/page/PinnedFooter.tsx';
import { useRole } from '../client.ts';
import { JobsLoadState } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { rolePath } from '../paths.ts';
import { type JobRole, newestFirst, type RoleFile } from '../records.ts';
import {
  ApplicationLink,
  ApplicationQuestions,
  EditInChat,
  EmailText,
} from './ApplicationParts.tsx';
import styles from './ApplyPage.module.css';
import { applicationLink } from './application.ts';
import { CvUpload } from './CvUpload.tsx';
import { CvViewerDialog } from './CvViewerDialog.tsx';
import { RoleFileCard } from './RoleFileCard.tsx';
import { useWriteEmail } from './useWriteEmail.ts';

/** A prepared application that the user can check and send. */
export function ApplyPage() {
  // Hooks can't be skipped, so a missing parameter becomes an empty string instead of an early
  // return.
  const role = useRole(useParams().uuid ?? '');
  // Undefined until the role has loaded: the frame then has the title "Role" and no parent link.
  // An empty title falls back in the same way, because of `||`.
  const job = role.data;
  return (
    <JobsPageFrame
      title={job?.title || 'Role'}
      parent={job && { label: job.company_name, path: rolePath(job.uuid) }}
    >
      <JobsLoadState read={role}>{(job) => <ApplicationView job={job} />}</JobsLoadState>
    </JobsPageFrame>
  );
}

/**
 * Mounted only with a loaded role, so its hooks can rely on `job`. The first file after
 * `newestFirst` is marked as the one being sent, whereas `useWriteEmail` attaches what
 * `latestFile` picks. The two must agree on which file is newest, or the card would name another
 * CV than the one attached.
 */
function ApplicationView({ job }: { job: JobRole }) {
  const { navigation } = usePlatform();
  // The file that is open in the viewer; undefined while the viewer is closed.
  const [viewed, setViewed] = useState<RoleFile>();
  // Called for forms too, since a hook can't depend on the channel; there it simply stays idle.
  const email = useWriteEmail(job);
  const { application } = job;
  // True only if there is an application, which is why the email branches below read `application`
  // without a check.
  const byEmail = application?.channel === 'email';
  // Undefined without an application, and null if the form's address is not accepted by
  // `httpUrlOrNull`. Both hide the link in the header and disable "Open the form". An email always
  // yields a link, even without a recipient, so its button checks the address instead.
  const link = application && applicationLink(application);
  // Small on a phone, so that the footer's two buttons fit in one row.
  const size = useNarrowScreen() ? 'sm' : 'md';
  const Icon = byEmail ? Mail : FileText;
  return (
    <>
      <PageHeader
        title={job.title}
        summary={
          link && (
            <ApplicationLink href={link} className={styles.where}>
              <Icon size={14} aria-hidden="true" /> {job.company_name} ·{' '}
              {byEmail ? 'by email' : 'their form'}
            </ApplicationLink>
          )
        }
      />
      {byEmail && (
        <dl className={styles.head}>
          <EmailField name="To" text={application.email_address ?? ''} />
          <EmailField name="Subject" text={application.email_subject ?? ''} />
        </dl>
      )}
      <div className={look.stack}>
        {newestFirst(job.files, (file) => file.created_at).map((file, index) => (
          <RoleFileCard
            key={file.uuid}
            file={file}
            sending={index === 0}
            onOpen={() => setViewed(file)}
          />
        ))}
        <CvUpload uuid={job.uuid} hasOwn={job.files.some(({ made_by }) => made_by === 'you')} />
      </div>
      {byEmail ? (
        <EmailText text={application.materials_md ?? ''} />
      ) : (
        <ApplicationQuestions questions={application?.questions ?? []} />
      )}
      <PinnedFooter failure={email.failed ? 'Could not open the email. Try again.' : null}>
        {byEmail ? (
          <Button
            size={size}
            disabled={!application.email_address}
            busy={email.opening}
            onClick={email.write}
          >
            <Mail size={16} aria-hidden="true" />
            Write the email
          </Button>
        ) : (
          <Button
            size={size}
            disabled={!link}
            onClick={() => link && navigation.openExternal(link)}
          >
            <ExternalLink size={16} aria-hidden="true" />
            Open the form
          </Button>
        )}
        <EditInChat job={job} size={size} />
      </PinnedFooter>
      {viewed && <CvViewerDialog job={job} file={viewed} onClose={() => setViewed(undefined)} />}
    </>
  );
}

/**
 * Shows a missing address or subject as empty text, since the caller replaces null before it gets
 * here.
 */
function EmailField({ name, text }: { name: string; text: string }) {
  return (
    <div>
      <dt className={look.subtle}>{name}</dt>
      <dd className={look.spread}>
        <span>{text}</span>
        <CopyButton text={text} label={`Copy ${name}`} />
      </dd>
    </div>
  );
}
