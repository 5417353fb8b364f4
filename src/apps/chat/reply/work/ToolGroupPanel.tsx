/*
 * Draws the calls of one group: a shared header, a chip for each call and the details of at most
 * one. Only the id of the chosen call is stored, and its step is looked up on each render, so open
 * details show its current status and output. A chip normally selects its call, but one for an
 * uploaded file opens the viewer.
 */
import { CircleAlert } from 'lucide-react';
import { useId, useMemo, useState } from 'react';
import { useFileViewer } from '#/ui/files/FileViewer.tsx';
import type { ChatToolStep } from '../../records.ts';
import { useUploadedFile } from '../client.ts';
import { groupDuration, stepDuration } from '../durations.ts';
import type { ToolSegment } from '../segments.ts';
import { toolLabel } from '../toolLabels.ts';
import { toolIcon, toolInputSummary } from '../tools.ts';
import { StepDetail } from './StepDetail.tsx';
import { BusyIcon, StepHeader } from './StepHeader.tsx';
import styles from './steps.module.css';

interface ToolGroupPanelProps {
  members: readonly [ToolSegment, ...ToolSegment[]];
  now: number;
  /** Time since the live reply began. */
  elapsed: number | undefined;
}

/** Calls of one tool: a chip for each, and the details of the selected one. */
export function ToolGroupPanel({ members, now, elapsed }: ToolGroupPanelProps) {
  const panelId = useId();
  const [chosenId, setChosenId] = useState<string>();
  // The type promises at least one member, and groupToolSteps only joins calls with the same name,
  // so the first speaks for all.
  const { name } = members[0].step;
  const running = members.some(({ step }) => step.status === 'running');
  // The chosen id is also the key of the details, so another call starts with fresh state, for
  // example with its long texts folded.
  const chosen = members.find(({ step }) => step.id === chosenId);
  // In a live reply the clock of the header shows the time since the reply began, because
  // `elapsed` comes before the duration of the group. Even an `elapsed` of 0 is used, as only a
  // missing one falls through.
  return (
    <>
      <StepHeader
        icon={toolIcon(name)}
        label={toolLabel(name, running)}
        running={running}
        count={members.length}
        failed={members.filter(({ step }) => step.status === 'failed').length}
        duration={elapsed ?? groupDuration(members, now)}
      />
      <div className={styles.chips}>
        {members.map(({ step }, index) => (
          <ToolCallChip
            key={step.id}
            step={step}
            index={index}
            selected={step.id === chosenId}
            panelId={panelId}
            onToggle={() => setChosenId(step.id === chosenId ? undefined : step.id)}
          />
        ))}
      </div>
      {chosen && (
        <StepDetail
          key={chosenId}
          id={panelId}
          step={chosen.step}
          duration={stepDuration(chosen, now)}
        />
      )}
    </>
  );
}

interface ToolCallChipProps {
  step: ChatToolStep;
  index: number;
  selected: boolean;
  panelId: string;
  onToggle: () => void;
}

/** The chip of an uploaded file that was read opens the file instead of the details. */
function ToolCallChip({ step, index, selected, panelId, onToggle }: ToolCallChipProps) {
  const viewer = useFileViewer();
  const summary = useMemo(() => toolInputSummary(step), [step]);
  // Needs a viewer in the context, the tool "read" and a path below the uploads folder. The hook
  // below still runs when one of these is missing, but with undefined, since hooks must be called
  // on every render.
  const readsUpload = viewer && step.name === 'read' && summary.startsWith('/workspace/uploads/');
  const file = useUploadedFile(readsUpload ? summary : undefined);
  // The file name comes first, then the summary, then the position: the third call without a
  // summary is "Call 3".
  const text = file?.name ?? (summary || `Call ${index + 1}`);
  // Until the file is found, the chip toggles the details like the others. After that it no longer
  // expands anything, so `aria-expanded` goes.
  return (
    <button
      type="button"
      className={styles.chip}
      title={text}
      aria-expanded={file ? undefined : selected}
      aria-controls={selected ? panelId : undefined}
      onClick={file ? () => viewer?.open(file) : onToggle}
    >
      {step.status === 'running' && <BusyIcon size={12} />}
      {step.status === 'failed' && (
        <CircleAlert className={styles.failed} size={12} aria-hidden="true" />
      )}
      <span>{text}</span>
    </button>
  );
}
