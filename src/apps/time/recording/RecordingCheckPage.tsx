/*
 * Runs the page for this device's recorder, from first setup to daily status and stopping. One
 * setup hook supplies the check, the running action and its progress, and the view hands these to
 * the cards, the list of checks and the header tools. The view itself only remembers which dialog
 * is open. Tools and dialogs report back through callbacks, so the check has a single source.
 */
import { Ellipsis, RefreshCw } from 'lucide-react';
import { useState } from 'react';
import { Link, Navigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { TimeRecorder } from '#/platform/timeRecorder.ts';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Menu, MenuItem, MenuRule } from '#/ui/kit/Menu.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { TimeConfirmDialog } from '../TimeConfirmDialog.tsx';
import styles from '../time.module.css';
import { serverHost } from './checkWords.ts';
import { RecorderReportDialog } from './RecorderReportDialog.tsx';
import { RecorderSetupCard } from './RecorderSetupCard.tsx';
import { RecorderStatusCard } from './RecorderStatusCard.tsx';
import { RecordingChecksList } from './RecordingChecksList.tsx';
import recording from './recording.module.css';
import { type RecorderSetupState, useRecorderSetup, useStopRecording } from './useRecorderSetup.ts';

/** The setup of this device's recorder or, once it is set up, how its recordings reach the server. */
export function RecordingCheckPage() {
  const { timeRecorder } = usePlatform();
  // The view is a separate component because its hooks need a real recorder and hooks cannot be
  // called conditionally. `replace` keeps this address out of the history, so Back does not lead
  // into the same redirect again.
  return timeRecorder ? (
    <RecordingCheckView recorder={timeRecorder} />
  ) : (
    <Navigate to="/time/settings" replace />
  );
}

function RecordingCheckView({ recorder }: { recorder: TimeRecorder }) {
  const { kind } = recorder;
  const setup = useRecorderSetup(recorder);
  const { action, progress } = setup;
  const { data: check, error } = setup.check;
  const [reporting, setReporting] = useState(false);
  // Holds the id and not just a flag, so an open dialog keeps its device even if a later check no
  // longer reports one.
  const [stoppingId, setStoppingId] = useState<string>();
  const title = `This ${kind}`;
  // False while the check is still loading, so the header tools already show 'Checking…' at that
  // time.
  const isNew = check?.status.state === 'not-installed';
  const Card = isNew ? RecorderSetupCard : RecorderStatusCard;
  // During an action, live progress is laid over the matching links by id, and links without
  // progress stay as they are. Once the action ends, the plain check is shown again. A failed
  // check that still has earlier data shows the error above the cards, and only a failure without
  // data replaces them with the link to Settings.
  return (
    <PageFrame breadcrumbs={[{ label: 'Settings', path: '/time/settings' }, { label: title }]}>
      <PageHeader
        title={title}
        back={{ to: '/time/settings', label: 'Settings' }}
        summary={
          check &&
          `${check.deviceName} · records ${kind === 'phone' ? 'app use' : 'window focus'} for Time on ${serverHost(check.server)}`
        }
        actions={
          !isNew && (
            <RecorderCheckTools
              kind={kind}
              read={setup.check}
              onReport={() => setReporting(true)}
              onStop={setStoppingId}
            />
          )
        }
      />
      <SaveFailure error={error}>{`Could not check this ${kind}.`}</SaveFailure>
      <SaveFailure saving={action}>{`Could not update this ${kind}.`}</SaveFailure>
      {check && (
        <div className={recording.cards}>
          <Card kind={kind} check={check} setup={setup} />
          <RecordingChecksList
            check={
              action.isPending
                ? {
                    ...check,
                    links: check.links.map((link) => ({ ...link, ...progress[link.id] })),
                  }
                : check
            }
          />
        </div>
      )}
      {!check &&
        (error ? (
          <div>
            <Button asChild variant="ghost">
              <Link to="/time/settings">Back to Settings</Link>
            </Button>
          </div>
        ) : (
          <LoadingLine>Checking this {kind}…</LoadingLine>
        ))}
      {check && reporting && (
        <RecorderReportDialog check={check} onClose={() => setReporting(false)} />
      )}
      {stoppingId && (
        <StopDialog
          recorder={recorder}
          deviceId={stoppingId}
          onClose={() => setStoppingId(undefined)}
        />
      )}
    </PageFrame>
  );
}

interface ToolsProps {
  kind: TimeRecorder['kind'];
  /**
   * The whole query and not just its data, since the tools also need `isFetching` and `refetch`.
   */
  read: RecorderSetupState['check'];
  onReport: () => void;
  onStop: (deviceId: string) => void;
}

function RecorderCheckTools({
  kind,
  read: { data: check, isFetching, refetch },
  onReport,
  onStop,
}: ToolsProps) {
  // Without a device id the menu leaves out the stop item, because stopping needs the id.
  const deviceId = check?.deviceId;
  // The 30 and 15 seconds are only text here. They must match the interval that the check really
  // uses, which this component does not set.
  return (
    <div className={styles.buttons}>
      <span className={styles.small} aria-live="polite">
        {check
          ? `Checked ${formatClockTime(check.checkedAt)} · every ${check.status.state === 'recording' ? 30 : 15} s`
          : 'Checking…'}
      </span>
      {/* Not `disabled`, since it would lose the focus at every automatic check. */}
      <IconButton label="Check again" aria-disabled={isFetching} onClick={() => refetch()}>
        <RefreshCw size={16} className={isFetching ? recording.turning : undefined} />
      </IconButton>
      <Menu
        align="end"
        trigger={
          <IconButton label="More" disabled={!check}>
            <Ellipsis size={16} />
          </IconButton>
        }
      >
        <MenuItem onSelect={onReport}>Copy report</MenuItem>
        {deviceId && (
          <>
            <MenuRule />
            <MenuItem danger onSelect={() => onStop(deviceId)}>
              Stop recording this {kind}
            </MenuItem>
          </>
        )}
      </Menu>
    </div>
  );
}

/**
 * Mounted only while a device id is set, so the hook for stopping always gets one. The hook is
 * called inside the JSX but still runs on every render, so it must not be moved behind a
 * condition.
 */
function StopDialog({
  recorder,
  deviceId,
  onClose,
}: {
  recorder: TimeRecorder;
  deviceId: string;
  onClose: () => void;
}) {
  return (
    <TimeConfirmDialog
      title={`Stop recording this ${recorder.kind}`}
      confirmLabel="Stop recording"
      saving={useStopRecording(recorder, deviceId)}
      onClose={onClose}
    >
      Stop the local recorder and revoke this device’s key? Time already uploaded stays in Time.
    </TimeConfirmDialog>
  );
}
