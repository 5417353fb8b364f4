import { isHopeless } from '#/api/ApiError.ts';
import { factsOf, type Save } from '#/api/saves.ts';
import { partOf } from '#/api/senders.ts';
import type { RecordedAudio } from './recordedAudio.ts';
import { withTranscript } from './records.ts';
import { useVoiceInput } from './useVoiceInput.ts';

/** What is sent of a text that may have been spoken. */
export interface SpokenText {
  text: string;
  audio: RecordedAudio | null;
  /** The recording could not be stored, and the text is to be sent without it. */
  textOnly: boolean;
}

interface SpokenForm {
  draft: { text: string };
  change: (typed: { text: string }) => void;
  isBegun: boolean;
  discard: () => void;
}

/** The `useSave` that the form is given to. */
interface Sending {
  error: unknown;
  lastSave: Save | undefined;
  variables: SpokenText;
}

/** A form for a text, with the recording beside it. What has failed is in both again. */
export function useSpokenText(form: SpokenForm, keptAs: string, sending: Sending) {
  const failed = sending.error ? sending.lastSave : undefined;
  const { text } = form.draft;
  const sent = failed && sending.variables.audio;
  const type = (typed: string) => {
    if (failed) voice.takeBack();
    form.change({ text: typed });
  };
  const voice = useVoiceInput((said) => type(withTranscript(text, said)), {
    keptAs,
    text,
    failed: sent,
    takeBack: () => failed && form.change({ text }),
  });
  return {
    text,
    type,
    voice,
    isBegun: form.isBegun || voice.audio !== null,
    discard() {
      voice.reset();
      form.discard();
    },
    /** Why the text was not sent is that its recording could not be stored. */
    lacksAudio: sent ? !partOf(factsOf(failed).memory, sent.blob) : false,
    /** And that it never will be. */
    isAudioRefused: isHopeless(sending.error),
    /** Hands over text and recording. */
    take(textOnly: boolean): SpokenText {
      const audio = voice.audio?.keep ? voice.audio : null;
      voice.reset();
      return { text: text.trim(), audio, textOnly };
    },
  };
}
