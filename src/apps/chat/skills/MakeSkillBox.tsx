import type { FormEvent } from 'react';
import { useNavigate } from 'react-router';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useChatDraft, useChatDrafts } from '../composer/chatDrafts.ts';
import { chatHandoffState } from '../shared/handoff.ts';
import styles from './MakeSkillBox.module.css';

/** The key of its draft. */
const place = 'new-skill';
const label = 'Describe a task chat should learn';

/** Opens a chat that writes the skill. */
export function MakeSkillBox({ onStarted }: { onStarted?: (() => void) | undefined }) {
  const navigate = useNavigate();
  const drafts = useChatDrafts();
  const typed = useChatDraft(place);
  const task = typed.trim();

  const start = (event: FormEvent) => {
    event.preventDefault();
    // It may be inside a sheet of the composer, whose form must not be submitted with it.
    event.stopPropagation();
    if (!task) return;
    onStarted?.();
    const text = `Make this a skill: ${task}`;
    // The box is empty by then, so the second half of a double press sends nothing.
    drafts.write(place, '');
    navigate('/chat', { state: chatHandoffState({ kind: 'send', text, model: null }) });
  };

  return (
    <form className={styles.box} onSubmit={start}>
      <TextInput
        aria-label={label}
        placeholder={label}
        value={typed}
        onChange={(text) => drafts.write(place, text)}
      />
      {task && <Button type="submit">Make this a skill</Button>}
    </form>
  );
}
