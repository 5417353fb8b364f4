/*
 * Shows one company, read by the uuid in the route, as a column of panels: shelf, facts, flags,
 * careers page, roles, research and notes. The page component loads the record and hands it to the
 * inner components, which take the whole company and pick out what they need. Edits go through
 * autosave fields that share one stored record, while deletion has its own mutation and its own
 * failure line.
 */
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import { storedCompany, useCompany, useDeleteCompany } from '../client.ts';
import { FindingsList, NotFoundLine } from '../Flags.tsx';
import { JobsLoadState, RecordFailureLine, SaveFailureLine } from '../JobsLoadState.tsx';
import { JobsPageFrame } from '../JobsPageFrame.tsx';
import look from '../jobs.module.css';
import { RoleCard } from '../RoleCard.tsx';
import { httpUrlOrNull, interestLevelLabel, type JobCompany } from '../records.ts';
import { formatShortDate, textOrNull } from '../texts.ts';
import { CompanyLogo } from './CompanyLogo.tsx';
import styles from './CompanyPage.module.css';
import { MoveToShelfMenu } from './MoveToShelfMenu.tsx';

interface OfCompany {
  company: JobCompany;
}

/** Everything saved about one company. */
export function CompanyPage() {
  const read = useCompany(useParams().uuid ?? '');
  // The title falls back to "Company" while nothing is loaded, and also when the saved name is
  // empty.
  return (
    <JobsPageFrame
      title={read.data?.name || 'Company'}
      parent={{ label: 'Companies', path: '/jobs/companies' }}
    >
      <JobsLoadState read={read}>{(company) => <Company company={company} />}</JobsLoadState>
    </JobsPageFrame>
  );
}

function Company({ company }: OfCompany) {
  const { uuid, name, shelf, shelf_why, careers_checked_on } = company;
  // The three autosave fields and the failure line at the bottom use this same record, so a single
  // line covers the fields for shelf reason, sector and notes.
  const record = storedCompany(company);
  // Removal is offered only at a job count of exactly 0, so a company with saved roles shows no
  // delete control.
  return (
    <>
      <div className={styles.header}>
        <CompanyLogo uuid={uuid} name={name} size={44} />
        <PageHeader title={name} />
      </div>
      <Panel name="Shelf">
        <div className={styles.shelf}>
          <p>{dotted(interestLevelLabel(shelf), shelf_why)}</p>
          <MoveToShelfMenu companies={[company]} current={shelf} />
        </div>
        <AutosaveField
          label="Why (optional)"
          record={record}
          field="shelf_why"
          parse={textOrNull}
        />
      </Panel>
      <Panel name="Company">
        <AutosaveField label="Sector" record={record} field="sector" parse={textOrNull} />
        <Facts company={company} />
      </Panel>
      <FlagsPanel company={company} />
      <Panel name="Careers page">
        <div className={look.tight}>
          <p>{company.careers_note || 'Not read yet.'}</p>
          {careers_checked_on && (
            <p className={look.subtle}>Read {formatShortDate(careers_checked_on)}</p>
          )}
        </div>
      </Panel>
      <RolesHere company={company} />
      {company.research_md && (
        <Panel name="About the company">
          <MarkdownView source={company.research_md} />
        </Panel>
      )}
      <AutosaveField label="Notes" type="textarea" rows={3} record={record} field="notes" />
      <RecordFailureLine record={record}>
        Could not change this company. Try again.
      </RecordFailureLine>
      {company.job_count === 0 && <RemoveCompany company={company} />}
    </>
  );
}

/**
 * The short description wins over the summary, which appears only when the former is empty or
 * missing.
 */
function Facts({ company }: OfCompany) {
  const { does, summary, judged_at, place, work_mode, people, money } = company;
  // The object keys serve as both link text and React keys, and their order here is the order on
  // the page.
  const links = Object.entries({ Website: company.website, 'Careers page': company.careers_url });
  return (
    <div className={look.tight}>
      <p>{does || summary}</p>
      {judged_at && <p className={look.subtle}>Judged {formatShortDate(judged_at)}</p>}
      <p className={look.subtle}>{dotted(place, work_mode, people, money)}</p>
      <p className={styles.links}>
        {links.map(([label, address]) => {
          // An address that does not pass as http gives null, and the && below then draws nothing
          // for it, so a bad or missing address simply leaves its link out.
          const href = httpUrlOrNull(address);
          return (
            href && (
              <OutsideLink key={label} className={look.link} href={href}>
                {label} ↗
              </OutsideLink>
            )
          );
        })}
      </p>
    </div>
  );
}

/**
 * The judging date separates "not judged yet" from "judged, nothing found". Without a date the
 * prompt link is shown, and the "No flags found" line is held back even when both lists are empty.
 * With a date, 0 findings and 1 flag not found add up to 1, so that line stays hidden as well; it
 * needs a sum of 0.
 */
function FlagsPanel({ company: { name, findings, not_found, judged_at, unread } }: OfCompany) {
  return (
    <Panel name="Flags" href="/jobs/looking-for">
      {!judged_at && (
        <p className={look.subtle}>
          Not judged against your flags yet.{' '}
          <ChatPromptLink send text={`Judge ${name} against my flags.`}>
            Judge it
          </ChatPromptLink>
        </p>
      )}
      <FindingsList findings={findings} name={name} />
      <NotFoundLine flags={not_found} />
      {unread && <p className={look.subtle}>Could not read: {unread}</p>}
      {judged_at && findings.length + not_found.length === 0 && (
        <p className={look.subtle}>No flags found.</p>
      )}
    </Panel>
  );
}

function RolesHere({ company: { jobs, job_count } }: OfCompany) {
  // The hook is given the full length and returns how many cards to draw now. Its end element has
  // to be rendered after the cards, where the list continues.
  const { shown, end } = useGrowingList(jobs.length);
  // The heading shows the company's own job count, whereas the cards and the empty message depend
  // on the jobs array, so the two numbers come from separate fields.
  return (
    <section className={look.stack} aria-label="Roles here">
      <h2 className={look.heading}>Roles here · {job_count}</h2>
      {jobs.slice(0, shown).map((job) => (
        <RoleCard key={job.uuid} job={job} showStanding />
      ))}
      {end}
      {jobs.length === 0 && <p className={look.subtle}>No roles saved here yet.</p>}
    </section>
  );
}

/**
 * Deleting takes two steps: the first button only reveals the question and the danger button, and
 * that second button starts the mutation.
 */
function RemoveCompany({ company }: OfCompany) {
  const [asking, setAsking] = useState(false);
  const navigate = useNavigate();
  const remove = useDeleteCompany(company);
  // Replacing the history entry keeps the Back button from returning to the page of a company that
  // is gone.
  const leave = () => navigate('/jobs/companies', { replace: true });
  // Resetting first clears the outcome of an earlier attempt, so an old failure message does not
  // remain when the question is opened or closed.
  const toggle = () => {
    remove.reset();
    setAsking(!asking);
  };
  // The failure line sits outside the asking condition and depends on the mutation alone. Roles
  // may be added after this page was read, so a delete offered at a count of 0 can still be
  // refused.
  return (
    <div className={look.stack}>
      {asking && <p>Delete {company.name} from your saved companies?</p>}
      <div className={look.row}>
        {asking && (
          <Button
            variant="danger"
            busy={remove.isPending}
            onClick={() => remove.mutate(undefined, leave)}
          >
            Delete company
          </Button>
        )}
        {/* One button for both labels, so that the focus stays on the harmless action. */}
        <Button variant="ghost" onClick={toggle}>
          {asking ? 'Keep company' : 'Remove company'}
        </Button>
      </div>
      <SaveFailureLine saving={remove}>
        Could not delete this company. It may have roles now.
      </SaveFailureLine>
    </div>
  );
}
