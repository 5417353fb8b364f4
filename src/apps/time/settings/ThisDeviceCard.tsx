/*
 * Shows whether the device in use is recording, with a link to the page where that is set up or
 * checked. On a platform without a time recorder it renders nothing. Otherwise the recorder check
 * decides between a loading line, a failure and a status row, and a failure can stand above the
 * row of an earlier result.
 */
import { CircleCheck, TriangleAlert } from 'lucide-react';
import { Link } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { deviceIcons, recorderStatusWord } from '../recording/checkWords.ts';
import { useRecorderCheck } from '../recording/useRecorderCheck.ts';
import styles from '../time.module.css';

export function ThisDeviceCard() {
  const kind = usePlatform().timeRecorder?.kind;
  const { data: check, isError } = useRecorderCheck();
  // Must stay below the hooks, which have to run in the same order on each render.
  if (!kind) return null;
  const state = check?.status.state;
  const isNew = state === 'not-installed';
  // While there is no check yet this picks the warning triangle, but the icon is rendered only
  // inside the `check` branch, so it does not show.
  const Icon = isNew ? deviceIcons[kind] : state === 'recording' ? CircleCheck : TriangleAlert;
  // Used in two places that exclude each other: in the failure text when there is no check, and in
  // the status row when there is one.
  const link = (
    <Button asChild variant="ghost" size="sm">
      <Link to="/time/settings/computer">{isNew ? 'Set up' : 'Check recording'}</Link>
    </Button>
  );
  return (
    <SectionCard title={`This ${kind}`} label={`This ${kind}`}>
      {isError && (
        <ReadFailure isFirst={!check}>
          <span className={styles.buttons}>Could not check recording. {!check && link}</span>
        </ReadFailure>
      )}
      {check && (
        <div className={classes(styles.row, styles.wraps)}>
          <Icon size={20} />
          <span className={styles.text}>
            <strong>{recorderStatusWord(check)}</strong>
            <span className={styles.small}>{check.shortFix}</span>
          </span>
          {link}
        </div>
      )}
      {!check && !isError && <LoadingLine>Checking this {kind}…</LoadingLine>}
    </SectionCard>
  );
}
