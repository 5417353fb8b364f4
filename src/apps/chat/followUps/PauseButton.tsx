import { Button } from '#/ui/kit/Button.tsx';
import type { ChatFollowUpControls } from './followUpContext.ts';

export function PauseButton({ controls }: { controls: ChatFollowUpControls }) {
  const isPaused = controls.followup?.status === 'paused';
  return (
    <Button
      variant="ghost"
      size="sm"
      busy={controls.busy}
      onClick={() => controls.act(isPaused ? 'resume' : 'pause')}
    >
      {isPaused ? 'Resume' : 'Pause'}
    </Button>
  );
}
