/*
 * Draws flags in two forms: as icons for tight rows, and as a list that gives the reason for each
 * finding. A finding pairs a flag with its source, and that source decides whether the company or
 * the subject itself is named when the user objects to it. Objections aren't stored from here;
 * they become a prepared chat message.
 */
import { type CSSProperties, useState } from 'react';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { AppIcon } from '#/ui/icons/AppIcon.tsx';
import { paletteColor } from '#/ui/icons/palette.ts';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import styles from './Flags.module.css';
import look from './jobs.module.css';
import type { FlagFinding, JobFlag } from './records.ts';
import { namesOf } from './texts.ts';

/** A flag's icon, with its name as a tooltip. */
export function FlagMark({ flag }: { flag: JobFlag }) {
  return (
    <span className={styles.mark} title={flag.name}>
      <AppIcon icon={flag.icon} color={flag.colour} label={flag.name} />
    </span>
  );
}

/** A flag's icon, which shows the flag's name when pressed. */
function FlagChip({ flag, named }: { flag: JobFlag; named: boolean }) {
  // Each chip remembers its own state, so several names can be open at once. For a chip that is
  // already `named`, pressing changes `aria-expanded` but not the visible text.
  const [open, setOpen] = useState(false);
  // The button's `aria-label` carries the name, so the icon inside gets no label of its own,
  // unlike the one in `FlagMark`.
  return (
    <button
      type="button"
      className={styles.chip}
      style={{ '--flag': paletteColor(flag.colour) } as CSSProperties}
      title={flag.name}
      aria-label={flag.name}
      aria-expanded={open}
      onClick={() => setOpen(!open)}
    >
      <AppIcon icon={flag.icon} color={flag.colour} />
      {(named || open) && flag.name}
    </button>
  );
}

interface FindingFlagsProps {
  findings: FlagFinding[];
  /** Set inside a row that is a button itself. */
  board?: boolean;
  /** Hides the names of issue flags too. */
  compact?: boolean;
}

/**
 * On a board the plain mark is used because HTML doesn't allow a button inside a button. The key
 * includes the source, since the same flag can be found from more than one source and its uuid
 * alone would then repeat.
 */
export function FindingFlags({ findings, board = false, compact = false }: FindingFlagsProps) {
  return (
    <span className={styles.flags}>
      {findings.map(({ flag, source }) =>
        board ? (
          <FlagMark key={flag.uuid + source} flag={flag} />
        ) : (
          <FlagChip
            key={flag.uuid + source}
            flag={flag}
            named={!compact && flag.kind === 'issue'}
          />
        ),
      )}
    </span>
  );
}

interface Subject {
  /** What the findings are about. */
  name: string;
  /**
   * Used only for findings whose source is the company; without it they are attributed to `name`.
   */
  companyName?: string;
}

/**
 * Renders nothing for an empty list, so callers needn't check. The remaining props travel on as
 * `subject` to each row's link.
 */
export function FindingsList({ findings, ...subject }: Subject & { findings: FlagFinding[] }) {
  if (findings.length === 0) return null;
  return (
    <ul className={look.list}>
      {findings.map((finding) => (
        <li key={finding.flag.uuid + finding.source} className={styles.finding}>
          <FlagMark flag={finding.flag} />
          <div className={classes(look.tight, styles.words)}>
            <b>{finding.flag.name}</b>
            <span className={look.subtle}>
              {dotted(finding.why, finding.source === 'company' && 'Company')}
            </span>
          </div>
          <NotRightLink finding={finding} {...subject} />
        </li>
      ))}
    </ul>
  );
}

export function NotRightLink({ finding, name, companyName }: Subject & { finding: FlagFinding }) {
  // For a finding from the company, the message names `companyName` if there is one. In every
  // other case, including an empty company name, it falls back to `name`.
  const subject = (finding.source === 'company' && companyName) || name;
  return (
    <ChatPromptLink text={`The ${finding.flag.name} flag on ${subject} is not right.`}>
      Not right?
    </ChatPromptLink>
  );
}

export function NotFoundLine({ flags }: { flags: JobFlag[] }) {
  // With no flags this is `false`, which React renders as nothing.
  return flags.length > 0 && <p className={look.subtle}>Not found: {namesOf(flags)}.</p>;
}
