/*
 * Asks the one question that waits on a thing, and sends the answer that a button stands for. The
 * question 'bought' has its own pair of buttons, and any other value gets the three of "Still want
 * it?". "Bought it" sends no answer: it swaps this dialog for BoughtDialog.
 */
import { useState } from 'react';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useAnswerQuestion } from '../client.ts';
import look from '../look.module.css';
import type { QuestionAnswer, ShoppingThing } from '../records.ts';
import { BoughtDialog } from './BoughtDialog.tsx';

interface QuestionDialogProps {
  thing: ShoppingThing;
  onClose: () => void;
}

export function QuestionDialog({ thing, onClose }: QuestionDialogProps) {
  const answering = useAnswerQuestion(thing);
  const [isBought, setBought] = useState(false);
  // The same onClose is passed on, so closing the second dialog ends the whole exchange instead of
  // coming back to the question.
  if (isBought) return <BoughtDialog thing={thing} onClose={onClose} />;

  const asksBought = thing.waiting_question === 'bought';
  // Makes the props that the answering buttons share. They all get the same mutation as busy, so
  // one answer on its way concerns each of them.
  const giving = (answer: QuestionAnswer) => ({
    busy: answering,
    onClick: () => answering.mutate(answer, onClose),
  });
  // The dialog is open for as long as it is mounted. A wish to close is false and calls onClose,
  // which leaves the unmounting to the parent.
  return (
    <Dialog open saving={answering} onOpenChange={(wish) => wish || onClose()}>
      <DialogContent
        sheet
        title={asksBought ? 'Did you buy it?' : 'Still want it?'}
        description={thing.title}
      >
        <div className={forms.formStack}>
          <SaveFailure saving={answering}>Could not save.</SaveFailure>
          <div className={look.actions}>
            {asksBought ? (
              <>
                <Button busy={answering} onClick={() => setBought(true)}>
                  Bought it
                </Button>
                <Button variant="ghost" {...giving('not_yet')}>
                  Not yet
                </Button>
              </>
            ) : (
              <>
                <Button {...giving('keep_looking')}>Keep looking</Button>
                <Button variant="ghost" {...giving('later')}>
                  Later
                </Button>
                <Button variant="ghost" {...giving('drop')}>
                  Drop
                </Button>
              </>
            )}
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
