/*
 * Lays out an appointment in the order in which it is used: when and where it is, what to do
 * before it, notes, follow-ups, what to do after it, then attachments and activity. The place,
 * phone number and call hours aren't fields of the issue but are parsed from its description, and
 * the remaining text goes to the editor.
 */
import { Clock, MapPin, Phone } from 'lucide-react';
import { IssueActivitySection } from '../issue/IssueActivitySection.tsx';
import { IssueAttachmentsSection } from '../issue/IssueAttachmentsSection.tsx';
import { IssueLinksSection } from '../issue/IssueLinksSection.tsx';
import { IssueTextEditor } from '../issue/IssueTextEditor.tsx';
import look from '../issues.module.css';
import type { ShownIssue } from '../records.ts';
import { WhenSection } from '../when/WhenSection.tsx';
import styles from './appointments.module.css';
import { contactIn, phoneLink } from './contact.ts';
import { FollowUpsSection } from './FollowUpsSection.tsx';
import { ThingsToDoSection } from './ThingsToDoSection.tsx';

/**
 * The icons are hidden from screen readers because the text beside them says the same.
 */
const icon = { size: 16, strokeWidth: 1.75, 'aria-hidden': true };

/** An appointment: its date and place, the things to do before it, and its follow-ups. */
export function AppointmentDetail({ issue }: { issue: ShownIssue }) {
  // Any of these parts may be missing, and the contact block is left out when the first three are.
  // Call hours belong under the phone number. Without a number they get a row of their own with a
  // clock.
  const { place, phone, callHours, rest } = contactIn(issue.description);
  return (
    <>
      <WhenSection issue={issue} appointment>
        {(place || phone || callHours) && (
          <div className={styles.contact}>
            {place && (
              <>
                <MapPin {...icon} />
                <span>{place}</span>
              </>
            )}
            {phone ? (
              <>
                <Phone {...icon} />
                <div>
                  <a href={phoneLink(phone)}>{phone}</a>
                  {callHours && <p className={look.small}>{callHours}</p>}
                </div>
              </>
            ) : (
              callHours && (
                <>
                  <Clock {...icon} />
                  <span>{callHours}</span>
                </>
              )
            )}
          </div>
        )}
        <IssueTextEditor issue={issue} source={rest} editLabel="Edit contact and description" />
      </WhenSection>
      <ThingsToDoSection issue={issue} phase="before" />
      <IssueLinksSection issue={issue} notesOnly />
      <FollowUpsSection issue={issue} />
      <ThingsToDoSection issue={issue} phase="after" />
      <IssueAttachmentsSection issue={issue} />
      <IssueActivitySection issue={issue} />
    </>
  );
}
