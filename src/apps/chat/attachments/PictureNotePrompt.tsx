/*
 * Asks for a few words about one picture and saves them on the server before it reports back. A
 * successful save calls `done` with the file including its note, and skipping calls `done` with
 * nothing, so whoever made the request can go on in both cases. A failed save leaves the prompt
 * open with its text and an error.
 */
import { type KeyboardEvent, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useIsBusy } from '#/api/waiting.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { useSetChatFileNote } from './client.ts';
import styles from './PictureNotePrompt.module.css';
import { ChatFileThumbnail } from './thumbnails.tsx';
import type { NoteRequest } from './usePictureNotePrompts.ts';

export function PictureNotePrompt({ file, done }: NoteRequest) {
  // The existing note is read only at mount. Another `file` given to the same instance would not
  // replace the text.
  const [text, setText] = useState(file.note ?? '');
  const saving = useSetChatFileNote(file);
  const failure = useFailureText(saving, 'Could not save these words. Try again.');
  const isBusy = useIsBusy(saving);
  const note = text.trim();
  // Enter does not pass through the Save button, so its handler needs this check against empty
  // notes and double saves.
  const canSave = note !== '' && !isBusy;
  // While it waits for the network, there is no answer.
  const save = () => saving.mutate(note, (noted = { ...file, note }) => done(noted));
  const skip = () => {
    // Clears an earlier failed save before the prompt is answered.
    saving.reset();
    done();
  };
  const saveOnEnter = (event: KeyboardEvent) => {
    // An Enter that confirms a composed character, as in Japanese input, must not save.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    if (canSave) save();
  };

  return (
    <fieldset className={styles.prompt} aria-label="A few words about your picture">
      <div className={styles.question}>
        <ChatFileThumbnail file={file} />
        <TextInput
          autoFocus
          autoComplete="off"
          label={`Ostrel found no text in ${file.name}. What does it show?`}
          maxLength={500}
          value={text}
          onChange={setText}
          onKeyDown={saveOnEnter}
        />
      </div>
      {failure && <Failure>{failure}</Failure>}
      <div className={styles.actions}>
        <Button variant="ghost" size="sm" disabled={isBusy} onClick={skip}>
          Skip
        </Button>
        <Button size="sm" disabled={!note} busy={saving} onClick={save}>
          Save
        </Button>
      </div>
    </fieldset>
  );
}
