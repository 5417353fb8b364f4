import { isHopeless } from '#/api/ApiError.ts';
import { Button } from '#/ui/kit/Button.tsx';

interface RetryUploadProps {
  saving: { error: unknown; again: () => void };
}

/** Sends the chosen files once more, if that has failed. Whoever chooses them again adds others. */
export function RetryUpload({ saving }: RetryUploadProps) {
  if (!saving.error || isHopeless(saving.error)) return null;
  return (
    <div>
      <Button variant="ghost" size="sm" onClick={saving.again}>
        Retry
      </Button>
    </div>
  );
}
