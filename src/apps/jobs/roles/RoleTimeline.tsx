/*
 * Draws the history of a role as a list with what comes next at the top. timelineOf sorts the
 * job's data into an upcoming event, past entries and the moments of choosing and applying, and
 * the components here only turn those into items. Whether the role has been applied for shapes the
 * whole list: before that it may open with a call to apply, afterwards the oldest items move into
 * a fold. The dialogs for adding an entry and for viewing the sent application are mounted only
 * while open.
 */
import { ArrowRight } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import {
  answerCountText,
  applicationReadiness,
  appliedByText,
  senderOf,
} from '../applying/application.ts';
import { SentApplicationDialog } from '../applying/SentApplicationDialog.tsx';
import { Fold } from '../Fold.tsx';
import look from '../jobs.module.css';
import { rolePath } from '../paths.ts';
import type { JobEvent, JobRole } from '../records.ts';
import { formatShortDate, roleAtCompany } from '../texts.ts';
import { AddTimelineEntryDialog } from './AddTimelineEntryDialog.tsx';
import styles from './RoleTimeline.module.css';
import { formatWeekdayDay, jobEventDetail, jobEventTitle, timelineOf } from './timeline.ts';

/** The next interview, followed by past events, the newest first. */
export function RoleTimeline({ job }: { job: JobRole }) {
  const [adding, setAdding] = useState(false);
  // An entry without an event stands for the application itself. It is drawn by Applied and has
  // the fixed key "sent", so there may be only one.
  const { upcoming, entries, applied, chosen } = timelineOf(job);
  // Made once and placed in one of two spots: at the end of the main list before applying, or in
  // the "Earlier" fold after it. Choosing comes above finding, which keeps the newest first.
  const earlier = (
    <>
      {chosen && (
        <TimelineItem date={formatShortDate(chosen.at)}>
          <b>Chosen</b>
        </TimelineItem>
      )}
      <TimelineItem date={formatShortDate(job.first_seen_on)}>
        <b>Found</b>
      </TimelineItem>
    </>
  );
  // A closed role gets no call to apply, even if no application was made.
  return (
    <section aria-label="Timeline">
      <div className={look.spread}>
        <h2 className={look.heading}>Timeline</h2>
        <Button variant="ghost" size="sm" onClick={() => setAdding(true)}>
          Add
        </Button>
      </div>
      <ol className={styles.items}>
        {!applied && !job.closed_reason && (
          <TimelineItem date="Next" is="next">
            <ToApply job={job} />
          </TimelineItem>
        )}
        {upcoming && (
          <TimelineItem date={formatWeekdayDay(upcoming.scheduled_at)} is="next">
            <EventText event={upcoming} />
          </TimelineItem>
        )}
        {entries.map(({ date, event }) => (
          <TimelineItem key={event?.uuid ?? 'sent'} date={formatShortDate(date)} is="active">
            {event ? <EventText event={event} /> : <Applied job={job} />}
          </TimelineItem>
        ))}
        {!applied && earlier}
      </ol>
      {applied && (
        <Fold title="Earlier">
          <ol className={styles.items}>{earlier}</ol>
        </Fold>
      )}
      {adding && <AddTimelineEntryDialog uuid={job.uuid} onClose={() => setAdding(false)} />}
    </section>
  );
}

function TimelineItem(props: { date: string; is?: 'next' | 'active'; children: ReactNode }) {
  // The value of `is` doubles as a class name in the style module, so renaming either one means
  // renaming both.
  return (
    <li className={classes(styles.item, props.is && styles[props.is])}>
      <span className={styles.date}>{props.date}</span>
      <span className={styles.dot} />
      <div className={classes(look.tight, styles.content)}>{props.children}</div>
    </li>
  );
}

function EventText({ event }: { event: JobEvent }) {
  const detail = jobEventDetail(event);
  return (
    <>
      <b>{jobEventTitle(event)}</b>
      {detail && <p className={classes(look.subtle, styles.detail)}>{detail}</p>}
    </>
  );
}

function ToApply({ job }: { job: JobRole }) {
  // An empty or missing readiness text means that there is nothing to open yet, so the item offers
  // a chat prompt to prepare the application in place of the link to the apply page.
  const readiness = applicationReadiness(job);
  return readiness ? (
    <div className={look.spread}>
      <div className={look.tight}>
        <b>Apply</b>
        <p className={look.subtle}>{readiness}</p>
      </div>
      <Button asChild size="sm" className={styles.apply}>
        <Link to={`${rolePath(job.uuid)}/apply`}>Apply →</Link>
      </Button>
    </div>
  ) : (
    <>
      <b>Apply · nothing prepared yet</b>
      <ChatPromptLink
        className={look.link}
        text={`Prepare the application for ${roleAtCompany(job)}, saved role ${job.uuid}. Read how they take applications first.`}
      >
        Prepare it in chat
      </ChatPromptLink>
    </>
  );
}

function Applied({ job }: { job: JobRole }) {
  const [open, setOpen] = useState(false);
  // A role can count as applied without a stored copy of what was sent. Then the channel comes
  // from the prepared application, and the title stands alone with no button, as there is nothing
  // to open.
  const sent = job.application?.sent;
  const title = <b>{appliedByText(sent?.channel ?? job.application?.channel)}</b>;
  if (!sent) return title;
  const { cv, questions } = sent;
  // A missing CV gives null and an empty list of questions gives false, and both are filtered out
  // before joining. With a CV and answers the two parts are joined by "and"; with neither, the
  // joined text is empty.
  const parts = [cv && 'CV', questions.length > 0 && answerCountText(questions.length)];
  return (
    <>
      <button
        type="button"
        className={classes(look.pressable, look.spread, styles.sent)}
        onClick={() => setOpen(true)}
      >
        <span className={look.tight}>
          {title}{' '}
          <span className={look.subtle}>
            {dotted(`By ${senderOf(sent)}`, parts.filter(Boolean).join(' and '))}
          </span>
        </span>
        <ArrowRight size={16} aria-hidden="true" />
      </button>
      {open && <SentApplicationDialog job={job} sent={sent} onClose={() => setOpen(false)} />}
    </>
  );
}
