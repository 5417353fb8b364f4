import { useEffect, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useJournalStatus } from '#/ui/voice/client.ts';
import { withTranscript } from '#/ui/voice/records.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';
import { VoiceTextComposer } from '#/ui/voice/VoiceTextComposer.tsx';
import { uploadJournalAudio } from '../client.ts';
import styles from '../journal.module.css';
import type { ReflectionTurnInput } from '../records.ts';
import { TitledButton } from '../TitledButton.tsx';
import { UploadPrompt } from '../UploadPrompt.tsx';

interface ReflectionReplyBoxProps {
  journal: string;
  /** Behind the review it keeps what was typed or spoken. */
  hidden: boolean;
  busy: boolean;
  /** The next question is on its way. */
  waiting: boolean;
  /** Says whether the reply was recorded. */
  onSend: (reply: ReflectionTurnInput) => Promise<boolean>;
}

export function ReflectionReplyBox(props: ReflectionReplyBoxProps) {
  const { journal, hidden, waiting, onSend } = props;
  const [text, setText] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [uploadFailure, setUploadFailure] = useState<string>();
  const voice = useVoiceInput((said) => setText((typed) => withTranscript(typed, said)));
  const configured = useJournalStatus().data?.transcription_configured;
  const busy = props.busy || isSending;

  // No microphone stays on out of sight.
  useEffect(() => {
    if (hidden && voice.state === 'recording') voice.stop();
  }, [hidden, voice]);

  const upload = async () => {
    const { audio } = voice;
    if (!audio?.keep) return {};
    return {
      audio_asset_id: await uploadJournalAudio(journal, audio),
      audio_mime_type: audio.mimeType,
      audio_duration_seconds: audio.duration,
    };
  };
  const send = async ({ textOnly }: { textOnly: boolean }) => {
    if (!text.trim() || busy || voice.isActive) return;
    setUploadFailure(undefined);
    setIsSending(true);
    const recording = textOnly
      ? {}
      : await upload().catch((failure) => setUploadFailure(errorText(failure, '')));
    if (recording) {
      setText('');
      if (await onSend({ content: text.trim(), ...recording })) voice.reset();
      else setText(text);
    }
    setIsSending(false);
  };

  return (
    <div className={styles.stack} hidden={hidden}>
      <VoiceTextComposer
        text={text}
        onChange={setText}
        onSubmit={() => send({ textOnly: false })}
        voice={voice}
        configured={configured}
        busy={busy}
        placeholder={waiting ? 'Waiting for the next question…' : 'Your reply…'}
      >
        <TitledButton
          type="submit"
          size="sm"
          disabled={!text.trim() || busy || voice.isActive}
          title={voice.state === 'transcribing' ? 'Wait for the transcript' : undefined}
        >
          Send
        </TitledButton>
      </VoiceTextComposer>
      {uploadFailure !== undefined && (
        <UploadPrompt reason={uploadFailure} busy={busy} onSave={send} />
      )}
    </div>
  );
}
