/*
 * Puts together the page of one saved role, whose uuid comes from the address. The role and the
 * profile are read separately, and JobsLoadState calls its child function with the job, so the
 * sections below can rely on having one. Sections that depend on the assessment are left out until
 * the role has one. Notes are edited in place, next to the text of the advert.
 */
import { useParams } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import { storedRole, useJobsProfile, useRole } from '../client.ts';
import { Fold } from '../Fold.tsx';
import { JobsLoadState } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { PayBar } from '../PayBar.tsx';
import { httpUrlOrNull, type JobRole } from '../records.ts';
import { roleAtCompany } from '../texts.ts';
import { RoleHeader } from './RoleHeader.tsx';
import { RoleTimeline } from './RoleTimeline.tsx';
import { EarlierFitDetails, WhatToWeigh } from './WhatToWeigh.tsx';

/** Everything about one saved role. */
export function RolePage() {
  // The route parameter is typed as optional, and the hook has to be called on every render, so a
  // missing one becomes an empty text.
  const role = useRole(useParams().uuid ?? '');
  // The profile may still be undefined when the role is shown, and PayBar is given it as it is.
  const { data: profile } = useJobsProfile();
  // The frame is drawn before the role has loaded, so its title falls back to "Role", as it does
  // for an empty title.
  return (
    <JobsPageFrame
      title={role.data?.title || 'Role'}
      parent={{ label: 'Roles', path: '/jobs/roles' }}
    >
      <JobsLoadState read={role}>
        {(job) => (
          <>
            <RoleHeader job={job} />
            <RoleTimeline job={job} />
            <section aria-label="Pay">
              <PayBar job={job} profile={profile} heading="Pay" scale />
            </section>
            <WhatToWeigh job={job} />
            <ChatPromptLink
              className={look.link}
              text={`Tell me about ${roleAtCompany(job)}, saved role ${job.uuid}.`}
            >
              Ask about this role →
            </ChatPromptLink>
            <div>
              {job.assessment && <EarlierFitDetails assessment={job.assessment} />}
              {job.assessment?.questions_md && (
                <Fold title="Questions to ask">
                  <MarkdownView source={job.assessment.questions_md} />
                </Fold>
              )}
              <NotesAndAdvert job={job} />
            </div>
          </>
        )}
      </JobsLoadState>
    </JobsPageFrame>
  );
}

function NotesAndAdvert({ job }: { job: JobRole }) {
  const address = httpUrlOrNull(job.url);
  return (
    <Fold title="Notes and advert text">
      <AutosaveField label="Notes" type="textarea" record={storedRole(job)} field="notes" />
      {address && (
        <OutsideLink className={look.link} href={address}>
          Open the advert ↗
        </OutsideLink>
      )}
      {job.description_md && <MarkdownView source={job.description_md} />}
    </Fold>
  );
}
