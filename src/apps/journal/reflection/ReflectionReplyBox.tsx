import { useEffect, useEffectEvent, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { useIsShown } from '#/api/appData.ts';
import { reportFailedSave } from '#/api/failedSaves.ts';
import { rememberUser } from '#/api/tokens.ts';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { useJournalStatus } from '#/ui/voice/client.ts';
import { withTranscript } from '#/ui/voice/records.ts';
import { useVoiceInput } from '#/ui/voice/useVoiceInput.ts';
import { VoiceTextComposer } from '#/ui/voice/VoiceTextComposer.tsx';
import { uploadJournalAudio } from '../client.ts';
import styles from '../journal.module.css';
import type { ReflectionSession, ReflectionTurnInput } from '../records.ts';
import { TitledButton } from '../TitledButton.tsx';
import { UploadPrompt } from '../UploadPrompt.tsx';
import { replyKeptAs } from './client.ts';
import { hasRecorded } from './useReflectionSession.ts';

export type ReplyDraft = ReturnType<typeof useReplyDraft>;

/** `triedAt` is the turn's position when it was last sent. It identifies the reply once it is recorded. */
const blank: { text: string; triedAt: number | null } = { text: '', triedAt: null };

/** What was typed. It may be recorded already, if nobody received the response. */
export function useReplyDraft(session: ReflectionSession) {
  const keptAs = replyKeptAs(session.id);
  const { draft, change, forget } = useDraft(blank, keptAs);
  const { text, triedAt } = draft;
  const isRecorded =
    triedAt !== null && hasRecorded(session, { content: text.trim(), position: triedAt });
  return { keptAs, ...draft, isRecorded, change, forget };
}

interface ReflectionReplyBoxProps {
  session: ReflectionSession;
  reply: ReplyDraft;
  /** Hidden behind the review, it keeps what was typed or recorded. */
  hidden: boolean;
  busy: boolean;
  /** Whether the next question is being fetched. */
  waiting: boolean;
  /** Resolves to whether the reply was recorded. */
  onSend: (turn: ReflectionTurnInput, triedAt: number | null) => Promise<boolean>;
}

export function ReflectionReplyBox(props: ReflectionReplyBoxProps) {
  const { session, reply, hidden, waiting, onSend } = props;
  const { text, triedAt, isRecorded } = reply;
  const [sending, setSending] = useState<'audio' | 'reply'>();
  const [uploadFailure, setUploadFailure] = useState<string>();
  const type = (typed: string) => reply.change({ text: typed, triedAt: null });
  const voice = useVoiceInput((said) => type(withTranscript(text, said)), reply);
  const configured = useJournalStatus().data?.transcription_configured;
  const isShown = useIsShown();
  const busy = props.busy || sending !== undefined;

  // Don't keep recording while hidden.
  useEffect(() => {
    if (hidden && voice.state === 'recording') voice.stop();
  }, [hidden, voice]);

  const end = () => {
    reply.forget();
    voice.reset();
  };
  const endWhenRecorded = useEffectEvent(end);
  useEffect(() => {
    if (isRecorded) endWhenRecorded();
  }, [isRecorded]);

  const upload = async () => {
    const { audio } = voice;
    if (!audio?.keep) return {};
    return {
      audio_asset_id: await uploadJournalAudio(session.journal_id, audio),
      audio_mime_type: audio.mimeType,
      audio_duration_seconds: audio.duration,
    };
  };
  const sendWith = async (recording: Partial<ReflectionTurnInput>) => {
    if (await onSend({ content: text.trim(), ...recording }, triedAt)) end();
  };
  const send = async ({ textOnly }: { textOnly: boolean }) => {
    if (!text.trim() || busy || voice.isActive) return;
    const isSameUser = rememberUser();
    setUploadFailure(undefined);
    setSending('audio');
    reply.change({ triedAt: session.turns.length });
    try {
      const recording = textOnly ? {} : await upload();
      setSending('reply');
      await sendWith(recording);
    } catch (error) {
      setUploadFailure(errorText(error, ''));
      const retry = async () => sendWith(await upload());
      const message = 'Your reply was not sent.';
      if (!isShown.current) reportFailedSave({ message, text, error, retry, isSameUser });
    }
    setSending(undefined);
  };

  return (
    <div className={styles.stack} hidden={hidden}>
      <VoiceTextComposer
        // While it is being sent, the reply is shown in the conversation instead.
        text={sending === 'reply' ? '' : text}
        onChange={type}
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
