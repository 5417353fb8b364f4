/*
 * Edits the title, description and instructions of a skill, saving them without a save button. The
 * three fields share one draft held by useSelfSaving, which sends it through the save mutation.
 * The status line is worked out from both: what is still unsent or on its way, then whether the
 * last save failed. Leaving, opening the versions and removing the override all go through saveNow
 * first, so that the latest typing is not dropped.
 */
import { ArrowLeft } from 'lucide-react';
import { useNavigate } from 'react-router';
import { isHopeless } from '#/api/ApiError.ts';
import { useFailureText } from '#/api/failureView.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useSaveSkillText, useSkillVersions } from './client.ts';
import parts from './parts.module.css';
import { RemoveOverrideButton } from './RemoveOverrideButton.tsx';
import {
  type ChatSkill,
  formatDayMonth,
  type SkillText,
  skillPath,
  textOfSkill,
} from './records.ts';
import styles from './SkillEditPage.module.css';
import { OneSkill } from './SkillFrame.tsx';
import { SkillVersionsButton } from './SkillVersionsButton.tsx';

/**
 * The key gives each skill an editor of its own, so a draft never carries over from one skill to
 * another.
 */
export const SkillEditPage = () => (
  <OneSkill narrow>{(skill) => <SkillEditor key={skill.name} skill={skill} />}</OneSkill>
);

function SkillEditor({ skill }: { skill: ChatSkill }) {
  const { name, source } = skill;
  const navigate = useNavigate();
  const saving = useSaveSkillText(skill);
  const failure = useFailureText(saving, '');
  const {
    text: draft,
    change,
    saveNow,
    isUnsent,
    handlers,
  } = useSelfSaving(textOfSkill(skill), saving);
  // Covers both the wait before a save is sent and the request itself.
  const isSaving = isUnsent || saving.isPending;
  // Compares with undefined, so that even an empty message counts as a failure. During a new
  // attempt the old failure is hidden and the status reads "Saving…".
  const hasFailed = failure !== undefined && !isSaving;
  // Connects one field of the draft to an input. It is spread after the other props, so its value,
  // onChange and handlers win over any of the same name.
  const box = (field: keyof SkillText) => ({
    ...handlers,
    value: draft[field],
    // Passes on the whole draft with one field replaced: typing in the title keeps the current
    // description and body.
    onChange: (text: string) => change({ ...draft, [field]: text }),
  });
  const goBack = async () => {
    // When the save does not succeed, the user stays here with the draft and the status line.
    if (await saveNow()) navigate(skillPath(name), { replace: true });
  };

  return (
    <>
      <div className={parts.row}>
        <Button variant="ghost" size="sm" onClick={goBack}>
          <ArrowLeft size={16} aria-hidden="true" />
          Back to skill
        </Button>
        <p role="status" className={hasFailed ? parts.failure : parts.note}>
          {hasFailed ? (
            <>
              Not saved{' '}
              {!isHopeless(saving.error) && (
                <button type="button" className={forms.linkButton} onClick={saving.again}>
                  Retry
                </button>
              )}{' '}
              {failure}
            </>
          ) : isSaving ? (
            'Saving…'
          ) : (
            'Saved'
          )}
        </p>
      </div>
      <div className={styles.head}>
        <TextInput
          aria-label="Skill title"
          maxLength={255}
          className={styles.title}
          {...box('title')}
        />
        {source === 'yours' ? <p className={parts.note}>Yours</p> : <OverrideNotes name={name} />}
      </div>
      <FormField label="Chat uses it when">
        <TextArea rows={2} maxLength={1024} {...box('description')} />
      </FormField>
      <FormField label="Instructions · Markdown">
        <GrowingTextArea
          aria-label="Skill text"
          rows={12}
          className={styles.body}
          {...box('body')}
        />
      </FormField>
      <div className={styles.bottom}>
        <SkillVersionsButton name={name} beforeOpen={saveNow} />
        {source === 'override' && <RemoveOverrideButton name={name} beforeRemove={saveNow} />}
      </div>
    </>
  );
}

/**
 * Tells which shipped text the override was made from, and that the shipped one can be brought
 * back.
 */
function OverrideNotes({ name }: { name: string }) {
  const versions = useSkillVersions(name).data;
  // Prefers the version marked as the base and otherwise takes the first shipped one in the list.
  // While the versions load, base is undefined and there is no date to format.
  const base =
    versions?.find(({ is_base }) => is_base) ?? versions?.find(({ owner }) => owner === 'ostrel');
  return (
    <>
      <p className={parts.note}>Your override · of Ostrel's {formatDayMonth(base?.date)} text</p>
      <p className={styles.overrideNote}>
        Saved as your override; chat uses it from now on. Ostrel's stays one press away.
      </p>
    </>
  );
}
