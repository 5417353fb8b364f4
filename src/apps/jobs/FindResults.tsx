/*
 * Answers what is typed into the Jobs search box with what is already saved. Text that parses as a
 * web address is looked up as an advert; other text is searched as a name, with the matches
 * grouped by company. Both paths load through `JobsLoadState`, and where nothing is saved they
 * offer a chat link with a ready-made request to add it. Totals and listed items come separately,
 * so the lists can be shorter than the counts beside them.
 */
import { memo } from 'react';
import { Link } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { SearchBox, type SearchBoxProps } from '#/ui/kit/SearchBox.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { useFoundByName, useRolesAtAddress } from './client.ts';
import styles from './FindResults.module.css';
import { JobsLoadState } from './JobsLoadState.tsx';
import look from './jobs.module.css';
import { companyPath, rolePath } from './paths.ts';
import { httpUrlOrNull, type JobsFindResult, type ListedRole } from './records.ts';
import { fitText, formatShortDate, isLate, nextStepText, standingLabel } from './texts.ts';

/**
 * Holds no text of its own: the caller passes the value and receives each change, and can hand the
 * same text to `FindResults`.
 */
export function CompanySearchBox(props: Pick<SearchBoxProps, 'value' | 'onChange'>) {
  return <SearchBox {...props} size="lg" label="Paste a link, or name a company" />;
}

/** Saved roles and companies that match an advert's address or a name. `text` is trimmed and not empty. */
export const FindResults = memo(function FindResults({ text }: { text: string }) {
  // Each lookup has its own hook, so the choice is between two components rather than inside one,
  // where it would make a hook call conditional. `memo` skips rendering while `text` stays the
  // same.
  return httpUrlOrNull(text) ? <FoundAdvert address={text} /> : <FoundByName text={text} />;
});

/**
 * Takes the first role on the result page and ignores any others. On an empty page `job` is
 * undefined, which leads to the panel that offers to save the advert.
 */
function FoundAdvert({ address }: { address: string }) {
  return (
    <JobsLoadState read={useRolesAtAddress(address)} room="found">
      {({
        page: {
          page_items: [job],
        },
      }) =>
        job ? (
          <Panel name="Already saved" href={rolePath(job.uuid)}>
            <div className={look.tight}>
              <b>{job.title}</b>
              <p className={look.subtle}>
                {dotted(
                  job.company_name,
                  `Saved ${formatShortDate(job.first_seen_on)}`,
                  standingLabel(job),
                )}
              </p>
            </div>
          </Panel>
        ) : (
          <Panel name="An advert to read">
            <p className={look.subtle}>{address}</p>
            <ChatPromptLink
              send
              className={look.link}
              text={`Save this advert, judge the role against my flags, and judge the company: ${address}`}
            >
              Save this advert
            </ChatPromptLink>
          </Panel>
        )
      }
    </JobsLoadState>
  );
}

/**
 * The counts cover all matches, while `companies` may hold fewer: with a total of 25 and 10
 * listed, the line "Showing 10 of 25 companies" appears. The offer to add the company depends on
 * `company_total` alone, not on the roles found.
 */
function FoundByName({ text }: { text: string }) {
  return (
    <JobsLoadState read={useFoundByName(text)} room="found">
      {({ role_total, company_total, companies }) => (
        <div className={look.stack}>
          <p role="status" className={look.subtle}>
            {plural(role_total, 'role')} · {plural(company_total, 'company', 'companies')} · Passed
            roles too
          </p>
          {companies.map((found) => (
            <FoundCompany key={found.company.uuid} {...found} />
          ))}
          {company_total > companies.length && (
            <p className={look.subtle}>
              Showing {companies.length} of {company_total} companies. Type more to narrow the
              search.
            </p>
          )}
          {company_total === 0 && (
            <Panel name="Nothing saved by that name">
              <AddCompanyLink name={text} />
            </Panel>
          )}
          <ChatPromptLink className={look.link} text={`Tell me about ${text}.`}>
            Ask Ostrel about {text}
          </ChatPromptLink>
        </div>
      )}
    </JobsLoadState>
  );
}

/**
 * The name goes into both the visible label and the chat request, exactly as it was passed in.
 */
export function AddCompanyLink({ name }: { name: string }) {
  return (
    <ChatPromptLink
      send
      className={look.link}
      text={`Add ${name} as a company, look into it and judge it against my flags.`}
    >
      Add {name} as a company
    </ChatPromptLink>
  );
}

/**
 * `role_total` counts the company's roles and `roles` holds those to list here. With 12 and 5,
 * five rows are followed by "See all 12 roles", which leads to the same company page as the panel
 * itself.
 */
function FoundCompany({ company, role_total, roles }: JobsFindResult['companies'][number]) {
  // An empty result hides the paragraph, so a company without a description or place gets no blank
  // line.
  const about = dotted(company.does, company.place);
  return (
    <Panel name={company.name} href={companyPath(company.uuid)} value={role_total}>
      {about && <p className={look.subtle}>{about}</p>}
      {roles.map((job) => (
        <FoundRole key={job.uuid} job={job} />
      ))}
      {role_total > roles.length && (
        <Link className={look.link} to={companyPath(company.uuid)}>
          See all {role_total} roles
        </Link>
      )}
    </Panel>
  );
}

function FoundRole({ job }: { job: ListedRole }) {
  // The addition is joined to the standing itself, not passed to `dotted` as a separate part, so
  // that it reads as one phrase with a comma.
  const standing = standingLabel(job) + (job.judged_at ? '' : ', not judged yet');
  // A role with any `closed_reason` stays in the list and only gets a different style. Lateness
  // colours the whole last line, not just the next step.
  return (
    <div className={classes(styles.role, job.closed_reason && styles.closed)}>
      <div className={look.spread}>
        <Link to={rolePath(job.uuid)}>{job.title}</Link>
        <span className={look.figure}>{fitText(job)}</span>
      </div>
      <p className={isLate(job) ? look.warning : look.subtle}>
        {dotted(job.location, standing, nextStepText(job))}
      </p>
    </div>
  );
}
