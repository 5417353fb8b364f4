/*
 * Shows what speaks for and against a role, and separately the details of an earlier assessment.
 * WhatToWeigh lists the findings with a way to dispute each, offers to have the role judged while
 * it has no judging date, and then names what was not found or could not be read.
 * EarlierFitDetails turns an assessment into titled texts and a list of scores, and draws nothing
 * if both are empty.
 */
import { EyeOff } from 'lucide-react';
import { Fragment } from 'react';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { Disclosure } from '#/ui/page/Disclosure.tsx';
import { FlagMark, NotFoundLine, NotRightLink } from '../Flags.tsx';
import { Fold } from '../Fold.tsx';
import look from '../jobs.module.css';
import type { JobRole, RoleAssessment } from '../records.ts';
import { formatShortDate, roleAtCompany } from '../texts.ts';
import styles from './WhatToWeigh.module.css';

/** The findings for and against a role. */
export function WhatToWeigh({ job }: { job: JobRole }) {
  const name = roleAtCompany(job);
  // The key of a finding joins its flag and its source, so one flag that is found in two sources
  // gives two rows with different keys.
  return (
    <section className={look.stack} aria-label="What to weigh">
      <h2 className={look.heading}>What to weigh</h2>
      {job.findings.length > 0 && (
        <ul className={classes(look.list, styles.findings)}>
          {job.findings.map((finding) => (
            <li key={finding.flag.uuid + finding.source} className={styles.finding}>
              <FlagMark flag={finding.flag} />
              <Disclosure
                summary={
                  <span className={styles.why}>
                    <b>{finding.flag.name}</b> {finding.why}
                  </span>
                }
              >
                <NotRightLink finding={finding} name={name} companyName={job.company_name} />
              </Disclosure>
            </li>
          ))}
        </ul>
      )}
      {!job.judged_at && (
        <ChatPromptLink
          send
          className={look.link}
          text={`Judge ${name} against my flags and judge its company too.`}
        >
          Judge it
        </ChatPromptLink>
      )}
      <NotFoundLine flags={job.not_found} />
      {job.unread && (
        <p className={classes(look.subtle, styles.unread)}>
          <EyeOff size={16} aria-hidden="true" />
          Could not read: {job.unread}
        </p>
      )}
      {job.company.unread && (
        <p className={look.subtle}>Could not read about the company: {job.company.unread}</p>
      )}
    </section>
  );
}

export function EarlierFitDetails({ assessment }: { assessment: RoleAssessment }) {
  const { why_good, why_bad, concerns, details_md } = assessment;
  // The order of these properties is the order on the page. Null and empty texts are dropped here,
  // which also narrows the type, so each title that is left has a text to render.
  const texts = Object.entries({
    Good: why_good,
    Bad: why_bad,
    Concerns: concerns,
    Details: details_md,
  }).flatMap(([title, text]) => (text ? { title, text } : []));
  // A missing breakdown counts as no scores. The keys become labels with their underscores
  // replaced, so "team_fit" would read "team fit", and String makes values such as true visible,
  // which React would otherwise leave out.
  const scores = Object.entries(assessment.score_breakdown ?? {});
  // Checked before the fold is drawn, so that it never opens on just the assessor and the date.
  if (texts.length === 0 && scores.length === 0) return null;
  return (
    <Fold title="Earlier fit details">
      <p className={look.subtle}>
        {dotted(assessment.assessed_by, formatShortDate(assessment.assessed_at))}
      </p>
      {texts.map(({ title, text }) => (
        <section key={title} className={look.tight} aria-label={title}>
          <h3 className={look.heading}>{title}</h3>
          <MarkdownView source={text} />
        </section>
      ))}
      {scores.length > 0 && (
        <dl className={styles.scores}>
          {scores.map(([criterion, value]) => (
            <Fragment key={criterion}>
              <dt className={look.subtle}>{criterion.replaceAll('_', ' ')}</dt>
              <dd className={look.figure}>{String(value)}</dd>
            </Fragment>
          ))}
        </dl>
      )}
    </Fold>
  );
}
