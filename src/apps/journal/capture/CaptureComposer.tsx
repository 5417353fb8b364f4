/*
 * Lets the user write or speak an entry, or switch to choosing a check-in. The text, the recording
 * and the save all come from useCapture, so this component holds just the chosen mode and turns
 * the state of the save into what is shown. Submitting goes through capture.save, and a save that
 * succeeded shows up as savedId, which brings a notice with a link to the entry. If the entry is
 * about a given time, the mode buttons and the check-ins are left out.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { useAccount } from '#/api/account.ts';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { useJournalStatus } from '#/ui/voice/client.ts';
import { VoiceTextComposer } from '#/ui/voice/VoiceTextComposer.tsx';
import styles from '../journal.module.css';
import { entryPath } from '../paths.ts';
import { SavedNotice } from '../SavedNotice.tsx';
import { TitledButton } from '../TitledButton.tsx';
import { UploadPrompt } from '../UploadPrompt.tsx';
import { CheckInChooser } from './CheckInChooser.tsx';
import { useCapture } from './useCapture.ts';

type Mode = 'write' | 'reflect';

interface CaptureComposerProps {
  journal: string;
  /** The time that the entry is about. If given, only text entries are possible, and no reflections. */
  occurredAt?: string;
  /** The mode that a link asks for: one can write at once. */
  initialMode?: Mode | undefined;
}

/** For writing or recording an entry, or starting a reflection. */
export function CaptureComposer({ journal, occurredAt, initialMode }: CaptureComposerProps) {
  // The prop counts for the first render alone; from then on the buttons decide.
  const [mode, setMode] = useState(initialMode ?? 'write');
  const capture = useCapture(journal, occurredAt);
  const { text, voice, create, savedId } = capture;
  // While a save runs or a recording is active, the Reflect button is disabled, so that neither
  // disappears from view midway.
  const isSaving = useIsBusy(create);
  const failure = useFailureText(create, 'Could not save your note.');
  const configured = useJournalStatus().data?.transcription_configured;
  const admin = useAccount().data?.role === 'admin';
  // Without the mode buttons there is no way back from 'reflect', whose panel isn't drawn here
  // either. So occurredAt must not be combined with an initialMode of 'reflect'.
  const textOnly = occurredAt !== undefined;
  // Both panels stay mounted and are merely hidden, so switching modes doesn't throw away what
  // they hold. A failure is shown in one place: within the upload prompt if the audio is what is
  // lacking, otherwise as a notice. The saved notice has the id as its key, so a second save gets
  // a new notice instead of reusing the first.
  return (
    <>
      <section aria-label="Capture" className={classes(styles.card, styles.stack)}>
        {!textOnly && (
          <ChoiceButtons<Mode>
            label="Entry mode"
            hideLabel
            value={mode}
            onChange={setMode}
            options={[
              { value: 'write', label: 'Write' },
              { value: 'reflect', label: 'Reflect', disabled: voice.isActive || isSaving },
            ]}
          />
        )}
        <div ref={initialMode === 'write' ? takeFreeFocus : undefined} hidden={mode !== 'write'}>
          <VoiceTextComposer
            text={text}
            onChange={capture.type}
            onSubmit={() => capture.save({ textOnly: false })}
            voice={voice}
            configured={configured}
            admin={admin}
            textOnly={textOnly}
            placeholder="What's on your mind?"
            multiline
          >
            <span className={styles.keys} aria-hidden="true">
              ⌘ ↵
            </span>
            <TitledButton
              type="submit"
              size="sm"
              className={forms.last}
              title="Save entry (Ctrl or ⌘ + Enter)"
              // One can write on, and save that too.
              loading={isSaving}
              disabled={!text.trim()}
            >
              Save
            </TitledButton>
            <CancelButton form={capture} size="sm" />
          </VoiceTextComposer>
        </div>
        {!textOnly && (
          <div hidden={mode !== 'reflect'}>
            <CheckInChooser />
          </div>
        )}
        {capture.lacksAudio ? (
          <UploadPrompt
            reason={capture.isAudioRefused ? failure : undefined}
            isRefused={capture.isAudioRefused}
            busy={isSaving}
            onSave={capture.save}
          />
        ) : (
          failure && <Notice tone="error">{failure}</Notice>
        )}
      </section>
      {savedId && (
        <SavedNotice key={savedId} onClose={capture.dismissSaved}>
          {' · '}
          <Link to={entryPath(savedId)} className={styles.link}>
            View
          </Link>
        </SavedNotice>
      )}
    </>
  );
}
