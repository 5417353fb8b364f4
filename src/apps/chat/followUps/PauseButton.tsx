/*
 * Pauses an active follow-up or resumes a paused one; the key gives each action its own button, so
 * no state carries over when the status flips.
 */
import { Button } from '#/ui/kit/Button.tsx';
import type { ChatFollowUpControls } from './followUpContext.ts';

export function PauseButton({ controls }: { controls: ChatFollowUpControls }) {
  const action = controls.followup?.status === 'paused' ? 'resume' : 'pause';
  return (
    <Button
      key={action}
      variant="ghost"
      size="sm"
      busy={controls.busy}
      onClick={() => controls.act(action)}
    >
      {action === 'resume' ? 'Resume' : 'Pause'}
    </Button>
  );
}
