/*
 * Draws the row of a call that loaded a skill, with a button that unfolds the details of the call
 * below it. The title comes from the loaded skill if there is a record of it, and is otherwise
 * derived from the name, so the row has a title in either case.
 */
import { BookOpen } from 'lucide-react';
import { useId, useState } from 'react';
import { type ChatToolStep, type LoadedSkill, skillTitleFromName } from '../../records.ts';
import { StepDetail } from './StepDetail.tsx';
import { BusyIcon } from './StepHeader.tsx';
import styles from './steps.module.css';

interface SkillLoadStepProps {
  step: ChatToolStep;
  name: string;
  loaded: LoadedSkill | undefined;
}

/** A call that read a skill's instructions. */
export function SkillLoadStep({ step, name, loaded }: SkillLoadStepProps) {
  // Links the button to the panel. The button names this id only while the panel is mounted, so it
  // never points to a missing element.
  const panelId = useId();
  const [open, setOpen] = useState(false);
  return (
    <>
      <div className={styles.header}>
        <button
          type="button"
          className={styles.skill}
          aria-expanded={open}
          aria-controls={open ? panelId : undefined}
          onClick={() => setOpen(!open)}
        >
          {step.status === 'running' ? (
            <BusyIcon />
          ) : (
            <BookOpen size={16} strokeWidth={1.75} aria-hidden="true" />
          )}
          <span>
            <span className={styles.label}>{labels[step.status]}</span>{' '}
            {loaded?.title ?? skillTitleFromName(name)}
          </span>
        </button>
        {loaded?.version_label && <span className={styles.version}>{loaded.version_label}</span>}
      </div>
      {open && <StepDetail id={panelId} step={step} duration={step.duration_ms ?? undefined} />}
    </>
  );
}

/**
 * Looked up by the status of the step, so a new status needs a label here too.
 */
const labels = {
  running: 'Loading a skill',
  failed: 'Could not load a skill',
  ok: 'Loaded a skill',
};
