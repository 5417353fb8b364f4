/*
 * Draws the chain of links in a recorder check twice: as a row of badges with a one-line summary,
 * and as a numbered list of folding rows. The list component derives two positions from the link
 * statuses, the first broken link and the link in focus, and hands both to the chain and the rows
 * so that they mark the same link. Links passed in an unbroken run from the start are tucked into
 * one folding row, and the rest follow below it. The components here keep no state of their own,
 * so a newer check just yields new positions.
 */
import {
  ChevronRight,
  Circle,
  CircleCheck,
  CircleDot,
  LoaderCircle,
  TriangleAlert,
} from 'lucide-react';
import { Fragment } from 'react';
import type { RecorderCheck, RecorderLink } from '#/platform/timeRecorder.ts';
import { classes } from '#/ui/kit/classes.ts';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { FoldingRow } from '../FoldingRow.tsx';
import styles from '../time.module.css';
import { checkMomentLabel, linkKind, linkStatusWords } from './checkWords.ts';
import recording from './recording.module.css';

/**
 * Created once, since neither icon depends on a link; rows and badges share the same elements.
 */
const chevron = <ChevronRight size={16} className={styles.chevron} />;
const spinner = <LoaderCircle size={16} className={recording.turning} />;

/** The steps from the device to the server. The one that is broken or running is expanded. */
export function RecordingChecksList({ check }: { check: RecorderCheck }) {
  const { links } = check;
  // `fail` and `warn` both count as broken. Without either this is -1, which no `place` equals, so
  // comparisons with it need no extra guard.
  const broken = links.findIndex(({ status }) => status === 'fail' || status === 'warn');
  // A broken link takes the focus even if an earlier one is running: ok, running, fail gives
  // `broken` 2 and `focus` 2. With neither kind, `focus` is -1 and no row starts open.
  const focus = broken >= 0 ? broken : links.findIndex(({ status }) => status === 'running');
  const firstOpen = links.findIndex(({ status }) => status !== 'ok');
  // Counts the run of `ok` links from the start, not all of them: ok, ok, fail, ok gives 2, so the
  // last link stays in the open list although it passed. An empty list gives 0.
  const passed = firstOpen < 0 ? links.length : firstOpen;
  // The focus is part of the key so that a move of it remounts the rows and `startsOpen` takes
  // effect again. A row's own folded or unfolded state is lost at that moment, but survives checks
  // that leave the focus in place.
  const items = links.map((link, place) => (
    <RecorderLinkItem
      key={`${link.id} ${focus}`}
      check={check}
      link={link}
      place={place}
      broken={broken}
      startsOpen={place === focus}
    />
  ));
  // The case where everything passed must come first, as the other two speak of a part. Three
  // passed of five reads “Checks 1–3 passed”. A count of 0 needs no wording, because the row is
  // rendered only if `passed` is above 0.
  const passedText =
    firstOpen < 0 ? (
      <>
        All {passed} checks passed · <span className={recording.whileClosed}>Show</span>
        <span className={recording.whileOpen}>Hide</span> checks
      </>
    ) : passed === 1 ? (
      'Check 1 passed'
    ) : (
      `Checks 1–${passed} passed`
    );
  return (
    <SectionCard
      title={check.status.state === 'not-installed' ? 'What happens' : 'How recording reaches Time'}
      action={<span className={styles.small}>Each link needs the one before it</span>}
    >
      <div className={styles.tight}>
        <RecordingChain links={links} broken={broken} focus={focus} />
        <ul className={classes(styles.list, styles.ruled)}>
          {passed > 0 && (
            <FoldingRow
              head={
                <>
                  <span className={recording.mark}>
                    <CircleCheck size={16} />
                  </span>
                  <span className={styles.text}>
                    <span>{passedText}</span>
                  </span>
                  {chevron}
                </>
              }
            >
              <ul className={styles.list}>{items.slice(0, passed)}</ul>
            </FoldingRow>
          )}
          {items.slice(passed)}
        </ul>
        {check.deviceId && (
          <p className={styles.muted}>
            {links[0]?.id === 'phone'
              ? 'Time’s ignore rules apply to app use from this phone.'
              : 'Privacy settings (idle time, excluded apps) are in GNOME’s Extensions app.'}
          </p>
        )}
      </div>
    </SectionCard>
  );
}

function RecordingChain({
  links,
  broken,
  focus,
}: {
  links: RecorderLink[];
  broken: number;
  focus: number;
}) {
  // A `focus` of -1 finds no link, which selects the wording without a position. Positions count
  // from 0 and the text from 1: `broken` 2 among 7 links reads “Broken at link 3 of 7”.
  const current = links[focus];
  const summary = current
    ? `${broken >= 0 ? 'Broken at' : 'Working on'} link ${focus + 1} of ${links.length} · ${linkKind(current).label}`
    : links.every(({ status }) => status === 'ok')
      ? `All ${links.length} links work`
      : 'Waiting for recording';
  // The badges are hidden from assistive technology, since the list below names the same links as
  // text.
  return (
    <div>
      <div className={recording.chain} aria-hidden="true">
        {links.map((link, place) => {
          const { Icon, label } = linkKind(link);
          return (
            <div
              key={link.id}
              className={recording.link}
              data-tone={place === broken ? 'warning' : link.status === 'ok' ? 'passed' : 'calm'}
            >
              <span className={classes(recording.badge, recording.wide)}>
                {link.status === 'running' ? spinner : <Icon size={16} />}
              </span>
              <span className={recording.wide}>{label}</span>
            </div>
          );
        })}
      </div>
      <p className={classes(styles.muted, recording.narrow)}>{summary}</p>
    </div>
  );
}

/**
 * `place` and `broken` are positions in the check's full list of links, counted from 0, also for
 * rows inside the folded part. `broken` is -1 if no link is broken.
 */
interface LinkItemProps {
  check: RecorderCheck;
  link: RecorderLink;
  place: number;
  broken: number;
  startsOpen: boolean;
}

function RecorderLinkItem({ check, link, place, broken, startsOpen }: LinkItemProps) {
  const { status } = link;
  // Links behind the broken one point back to it instead of giving their own verdict: with
  // `broken` 1, a running link at place 3 reads “Waits on 2” and shows no spinner. Links that are
  // `ok` or `ready` keep their own words.
  const waits = broken >= 0 && place > broken && status !== 'ok' && status !== 'ready';
  // The first broken link alone gets the triangle. A second failing link further down falls
  // through to the plain circle, in line with its “Waits on” verdict.
  const Icon =
    place === broken
      ? TriangleAlert
      : status === 'ok'
        ? CircleCheck
        : status === 'ready'
          ? CircleDot
          : Circle;
  const head = (
    <>
      <span className={recording.mark}>
        {status === 'running' && !waits ? spinner : <Icon size={16} />}
      </span>
      <span className={styles.text}>
        <span>
          <span className={styles.muted}>{place + 1}.</span>{' '}
          {(check.status.state === 'not-installed' && link.setupTitle) || link.title}
        </span>
        <span className={classes(styles.small, recording.line)}>{link.line}</span>
      </span>
      <span className={classes(recording.verdict, recording.wide)}>
        {waits ? `Waits on ${broken + 1}` : linkStatusWords[status]}
      </span>
      {chevron}
    </>
  );
  // Ages in the details are measured from `checkedAt`, not from the current clock, so they
  // describe the moment of the check. Labels serve as keys and so must differ within a link.
  return (
    <FoldingRow
      head={head}
      startsOpen={startsOpen}
      className={place === broken ? recording.broken : undefined}
    >
      {link.explain && <p className={styles.muted}>{link.explain}</p>}
      <dl className={recording.details}>
        {link.details.map(({ label, value, at, mono }) => (
          <Fragment key={label}>
            <dt>{label}</dt>
            <dd>
              {at ? checkMomentLabel(at, check.checkedAt) : mono ? <code>{value}</code> : value}
            </dd>
          </Fragment>
        ))}
      </dl>
    </FoldingRow>
  );
}
