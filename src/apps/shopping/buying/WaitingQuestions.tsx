import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useAnswerQuestion } from '../client.ts';
import look from '../look.module.css';
import { formatPrice } from '../prices.ts';
import {
  dotted,
  pickedOption,
  type QuestionAnswer,
  type ShoppingThing,
  shortDate,
} from '../records.ts';
import { BoughtDialog } from './BoughtDialog.tsx';
import styles from './WaitingQuestions.module.css';

/** What the server asks about things that seem stuck. A dialog outlives its question's row. */
export function WaitingQuestions({ things }: { things: ShoppingThing[] }) {
  const [asked, setAsked] = useState<ShoppingThing>();
  const [isBought, setBought] = useState(false);
  const isStill = (thing: ShoppingThing) => Number(thing.waiting_question === 'still');
  const waiting = things
    .filter((thing) => thing.waiting_question)
    .sort((one, other) => isStill(one) - isStill(other));
  const close = () => {
    setAsked(undefined);
    setBought(false);
  };
  return (
    <>
      {waiting.length > 0 && (
        <ul className={styles.questions} aria-label="Questions">
          {waiting.map((thing) => {
            const [question, detail] = questionTexts(thing);
            return (
              <li key={thing.uuid}>
                <button type="button" className={look.row} onClick={() => setAsked(thing)}>
                  <span className={look.texts}>
                    <strong>{question}</strong>
                    <span className={look.muted}>{detail}</span>
                  </span>
                  <ChevronRight size={18} className={styles.chevron} aria-hidden="true" />
                </button>
              </li>
            );
          })}
        </ul>
      )}
      {asked && !isBought && (
        <QuestionDialog thing={asked} onBought={() => setBought(true)} onClose={close} />
      )}
      {asked && isBought && <BoughtDialog thing={asked} onClose={close} />}
    </>
  );
}

const dayLength = 86_400_000;

function questionTexts(thing: ShoppingThing): [question: string, detail: string] {
  const { title, amount } = thing;
  if (thing.waiting_question !== 'bought') {
    const since = `Nothing since ${shortDate(thing.updated_at)}`;
    return [`${title}, still want it?`, dotted(since, amount && `up to ${formatPrice(amount)}`)];
  }
  const picked = pickedOption(thing);
  const days = Math.max(0, Math.floor((Date.now() - Date.parse(thing.stage_since)) / dayLength));
  return [
    `Did you buy the ${picked?.name ?? title}?`,
    dotted(`Picked ${days} days ago`, picked?.price && formatPrice(picked.price)),
  ];
}

interface QuestionDialogProps {
  thing: ShoppingThing;
  onBought: () => void;
  onClose: () => void;
}

function QuestionDialog({ thing, onBought, onClose }: QuestionDialogProps) {
  const { send, isPending, failure } = useAnswerQuestion(thing.uuid);
  const asksBought = thing.waiting_question === 'bought';
  const answering = (answer: QuestionAnswer) => ({
    busy: isPending,
    onClick: () => send(answer, onClose),
  });
  return (
    <Dialog open onOpenChange={(wish) => wish || onClose()}>
      <DialogContent
        sheet
        title={asksBought ? 'Did you buy it?' : 'Still want it?'}
        description={thing.title}
      >
        <div className={forms.formStack}>
          {failure && <Notice tone="error">{failure}</Notice>}
          <div className={look.actions}>
            {asksBought ? (
              <>
                <Button busy={isPending} onClick={onBought}>
                  Bought it
                </Button>
                <Button variant="ghost" {...answering('not_yet')}>
                  Not yet
                </Button>
              </>
            ) : (
              <>
                <Button {...answering('keep_looking')}>Keep looking</Button>
                <Button variant="ghost" {...answering('later')}>
                  Later
                </Button>
                <Button variant="ghost" {...answering('drop')}>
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
