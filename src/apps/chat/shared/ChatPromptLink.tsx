import { Link, type LinkProps } from 'react-router';
import styles from './ChatPromptLink.module.css';
import { chatHandoffState } from './handoff.ts';

interface ChatPromptLinkProps extends Omit<LinkProps, 'to' | 'state'> {
  text: string;
  /** Sends the text at once. Without it, the text waits in the composer. */
  send?: boolean;
}

/** Opens a new chat with a request. A `className` replaces its own style. */
export function ChatPromptLink({
  text,
  send = false,
  className = styles.link,
  ...rest
}: ChatPromptLinkProps) {
  const state = chatHandoffState(
    send ? { kind: 'send', text, model: null } : { kind: 'draft', text },
  );
  return <Link {...rest} className={className} to="/chat" state={state} />;
}
