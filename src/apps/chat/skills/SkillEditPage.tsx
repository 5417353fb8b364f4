import { ArrowLeft } from 'lucide-react';
import { useNavigate } from 'react-router';
import { errorText } from '#/api/ApiError.ts';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useSkill, useSkillVersions } from './client.ts';
import parts from './parts.module.css';
import { RemoveOverrideButton } from './RemoveOverrideButton.tsx';
import { type ChatSkill, formatDayMonth, type SkillText, skillPath } from './records.ts';
import styles from './SkillEditPage.module.css';
import { SkillFrame, useSkillName } from './SkillFrame.tsx';
import { SkillVersionsButton } from './SkillVersionsButton.tsx';
import { useSkillAutosave } from './useSkillAutosave.ts';

export function SkillEditPage() {
  return (
    <SkillFrame narrow>
      <Loaded
        read={useSkill(useSkillName())}
        loading="Loading skill…"
        failed="Could not load this skill."
        canRetry
      >
        {(skill) => <SkillEditor key={skill.name} skill={skill} />}
      </Loaded>
    </SkillFrame>
  );
}

function SkillEditor({ skill }: { skill: ChatSkill }) {
  const { name, source } = skill;
  const navigate = useNavigate();
  const { draft, update, flush, retry, status, error, handlers, hasSaved } =
    useSkillAutosave(skill);
  const isSaving = status === 'waiting' || status === 'saving';
  const box = (field: keyof SkillText) => ({
    ...handlers,
    value: draft[field],
    onChange: (text: string) => update({ ...draft, [field]: text }),
  });
  const goBack = async () => {
    if (await flush()) navigate(skillPath(name), { replace: true });
  };

  return (
    <>
      <div className={parts.row}>
        <Button variant="ghost" size="sm" onClick={goBack}>
          <ArrowLeft size={16} aria-hidden="true" />
          Back to skill
        </Button>
        <p role="status" className={status === 'failed' ? parts.failure : parts.note}>
          {status === 'failed' ? (
            <>
              Not saved{' '}
              <button type="button" className={forms.linkButton} onClick={retry}>
                Retry
              </button>{' '}
              {errorText(error, '')}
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
        <SkillVersionsButton name={name} beforeOpen={flush} />
        {(source === 'override' || (source !== 'yours' && hasSaved)) && (
          <RemoveOverrideButton name={name} disabled={isSaving} beforeRemove={flush} />
        )}
      </div>
    </>
  );
}

function OverrideNotes({ name }: { name: string }) {
  const versions = useSkillVersions(name).data;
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
