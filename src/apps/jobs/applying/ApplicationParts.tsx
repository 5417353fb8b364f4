/*
 * Parts from which the page of a prepared application and the dialog of a sent one are built. The
 * questions and the email text take a `sent` flag: it removes what only helps before sending, such
 * as copy buttons. The link and the chat button hand over to something else, the platform's
 * navigation and a chat prompt.
 */
import { ExternalLink, MessageSquare } from 'lucide-react';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { OutsideLink, type OutsideLinkProps } from '#/ui/page/OutsideLink.tsx';
import look from '../jobs.module.css';
import type { ApplicationQuestion, JobRole } from '../records.ts';
import styles from './ApplicationParts.module.css';
import { characterCountText, editApplicationPrompt } from './application.ts';

/** Opened through the platform in every shell, so that a mail link leaves no empty tab behind. */
export function ApplicationLink({ children, ...link }: OutsideLinkProps) {
  const { navigation } = usePlatform();
  return (
    <OutsideLink
      {...link}
      onClick={(event) => {
        // Without this the browser would follow the link as well, and it would open twice. The
        // handler stands after the spread, so it replaces an `onClick` among the given props.
        event.preventDefault();
        navigation.openExternal(link.href);
      }}
    >
      {children} <ExternalLink size={14} aria-hidden="true" />
    </OutsideLink>
  );
}

export function ApplicationQuestions({
  questions,
  sent = false,
}: {
  /**
   * The order is that of the form, and the index is the key, so the list is drawn as it comes.
   */
  questions: ApplicationQuestion[];
  sent?: boolean;
}) {
  // A limit of null means that there is none, so no count is shown. The count only informs: an
  // answer over its limit is still shown whole and can be copied.
  return questions.map(({ label, answer, optional, character_limit }, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a form may contain the same question twice.
    <section key={index} className={styles.part} aria-label={label}>
      <div className={look.spread}>
        <h2>
          {label} {optional && !sent && <span className={styles.optional}>optional</span>}
        </h2>
        {!sent && <CopyButton text={answer} label={`Copy ${label}`} />}
      </div>
      <p className={look.written}>{answer}</p>
      {!sent && character_limit !== null && (
        <p className={styles.count}>{characterCountText(answer, character_limit)}</p>
      )}
    </section>
  ));
}

export function EmailText({ text, sent = false }: { text: string; sent?: boolean }) {
  return (
    <section className={styles.part} aria-label="Email">
      <div className={look.spread}>
        <h2>Email</h2>
        {!sent && <CopyButton text={text} label="Copy email" />}
      </div>
      <p className={look.written}>{text}</p>
    </section>
  );
}

/**
 * The prompt names the role by its uuid, so it points to one role even if two have the same title.
 */
export function EditInChat({ job, size = 'md' }: { job: JobRole; size?: 'sm' | 'md' }) {
  return (
    <Button asChild variant="ghost" size={size}>
      <ChatPromptLink text={editApplicationPrompt(job)}>
        <MessageSquare size={16} aria-hidden="true" />
        Edit in chat
      </ChatPromptLink>
    </Button>
  );
}
