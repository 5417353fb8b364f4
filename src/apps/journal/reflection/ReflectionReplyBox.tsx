import { useEffect, useLayoutEffect, useRef } from 'react';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import forms from '#/ui/kit/forms.module.css';
import { takeFreeFocus } from '#/ui/kit/whenDrawn.ts';
import { useJournalStatus } from '#/ui/voice/client.ts';
import { VoiceTextComposer } from '#/ui/voice/VoiceTextComposer.tsx';
import styles from '../journal.module.css';
import { TitledButton } from '../TitledButton.tsx';
import { UploadPrompt } from '../UploadPrompt.tsx';
import type { ReplyToSend } from './useReply.ts';

interface ReflectionReplyBoxProps {
  reply: ReplyToSend;
  /** Hidden behind the review, it keeps what was typed or recorded. */
  hidden: boolean;
  canSpeak: boolean;
  busy: boolean;
  /** Whether the next question is being fetched. */
  waiting: boolean;
}

export function ReflectionReplyBox({
  reply,
  hidden,
  canSpeak,
  busy,
  waiting,
}: ReflectionReplyBoxProps) {
  const { text, voice } = reply;
  const configured = useJournalStatus().data?.transcription_configured;

  // Don't keep recording while hidden.
  useEffect(() => {
    if (hidden && voice.state === 'recording') voice.stop();
  }, [hidden, voice]);

  // The next thing one does here is to type.
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (!hidden) takeFreeFocus(box.current);
  }, [hidden]);

  return (
    <div ref={box} className={styles.stack} hidden={hidden} data-at-bottom="with buttons">
      <VoiceTextComposer
        text={text}
        onChange={reply.type}
        onSubmit={() => reply.send({ textOnly: false })}
        voice={voice}
        configured={canSpeak ? configured : undefined}
        busy={busy}
        placeholder={waiting ? 'Waiting for the next question…' : 'Your reply…'}
      >
        <TitledButton
          type="submit"
          size="sm"
          className={forms.last}
          disabled={!text.trim()}
          // It keeps its place before "Cancel" while the next question is on its way.
          aria-disabled={busy || voice.isActive}
          title={voice.state === 'transcribing' ? 'Wait for the transcript' : undefined}
        >
          Send
        </TitledButton>
        <CancelButton form={reply} size="sm" />
      </VoiceTextComposer>
      {reply.lacksAudio && (
        <UploadPrompt
          reason={reply.failure}
          isRefused={reply.isAudioRefused}
          busy={busy}
          onSave={reply.send}
        />
      )}
    </div>
  );
}
