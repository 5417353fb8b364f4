/*
 * Listens on the window for chat change events, keeps the batch id of the latest one and offers to
 * undo it. A newer event replaces the older offer. The user's id is the key of LastChange, so a
 * change of user drops an offer made to the previous one.
 */
import { useEffect, useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import { FloatingNotice } from '../FloatingNotice.tsx';
import { chatChangeEvent, useUndoChatBatch } from './client.ts';

/** Offers to undo the last change of a chat, whichever screen the user goes to next. */
export function ChatUpdatedNotice() {
  return <LastChange key={useCurrentUser()?.id} />;
}

const undoFailure = 'This change could not be undone. The chat may have changed.';

function LastChange() {
  const [batch, setBatch] = useState<string>();
  const undo = useUndoChatBatch();
  // The mutation remembers the batch it was last called with. If another change arrives meanwhile,
  // its notice must not show the pending state or the error of the earlier undo.
  const isOfThis = batch !== undefined && undo.variables === batch;
  useFailureText(undo, undoFailure, isOfThis);
  useEffect(() => {
    const offer = (event: Event) => {
      if (event instanceof CustomEvent && typeof event.detail === 'string') setBatch(event.detail);
    };
    window.addEventListener(chatChangeEvent, offer);
    return () => window.removeEventListener(chatChangeEvent, offer);
  }, []);

  if (!batch) return null;
  return (
    <FloatingNotice>
      <UndoNotice
        pending={isOfThis && undo}
        dismissLabel="Dismiss notification"
        onUndo={() =>
          undo.mutate(batch, () => setBatch((now) => (now === batch ? undefined : now)))
        }
        onDismiss={() => {
          // An undo still running for an earlier batch is left alone.
          if (isOfThis) undo.reset();
          setBatch(undefined);
        }}
      >
        {isOfThis && undo.error ? undoFailure : 'Chat updated'}
      </UndoNotice>
    </FloatingNotice>
  );
}
