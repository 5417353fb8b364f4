/*
 * Shows one thing at its own address, with everything that can be done to it. `ShoppingThingPage`
 * reads the thing by the id in the route and sets the width, and `Thing` takes over once it has
 * loaded. `Thing` holds which dialog is open, and its header, buttons and options all open dialogs
 * through that one state. A need gets the two-column research view, an item gets its lines and
 * price history, and a bought thing gets its purchases. Research leaves the page for Chat with a
 * prepared draft.
 */
import { ChevronRight, MessageCircle } from 'lucide-react';
import { useState } from 'react';
import { useNavigate, useParams } from 'react-router';
import { isHopeless } from '#/api/ApiError.ts';
import { chatHandoffState } from '#/apps/chat/shared/handoff.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { useWideScreen } from '#/ui/kit/useWidth.ts';
import { couldNotLoad } from '#/ui/page/couldNotLoad.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { BoughtDialog } from '../buying/BoughtDialog.tsx';
import { ThingPurchases } from '../buying/ThingPurchases.tsx';
import { useMoveThing, useShoppingThing } from '../client.ts';
import look from '../look.module.css';
import { AddOptionDialog } from '../options/AddOptionDialog.tsx';
import { isBeingBought, type ShoppingThing, shownOption } from '../records.ts';
import { ThingPicture } from '../ThingPicture.tsx';
import { EditThingDialog } from './EditThingDialog.tsx';
import { NeedResearch } from './NeedResearch.tsx';
import { PriceHistory } from './PriceHistory.tsx';
import styles from './ShoppingThingPage.module.css';
import { ThingHeader } from './ThingHeader.tsx';
import { ThingLines } from './ThingLines.tsx';

export function ShoppingThingPage() {
  const { thingId = '' } = useParams();
  const read = useShoppingThing(thingId);
  const thing = read.data;
  // False while the thing is loading, so the page starts narrow and widens for a need that isn't
  // bought yet.
  const hasColumns = thing?.kind === 'need' && thing.stage !== 'bought';
  return (
    <PageFrame
      // Remounted when the thing loads: a wider page replaces the placeholder instead of shifting it.
      key={String(thing !== undefined)}
      narrow={!hasColumns}
      breadcrumbs={[
        { label: 'Shopping', path: '/shopping' },
        ...(thing ? [{ label: thing.title }] : []),
      ]}
    >
      <div className={classes(styles.thing, !hasColumns && styles.narrow)}>
        <Loaded
          read={read}
          loading="Loading Shopping…"
          failed={couldNotLoad('this thing', read)}
          canRetry={!isHopeless(read.error)}
        >
          {(loaded) => <Thing key={loaded.uuid} thing={loaded} />}
        </Loaded>
      </div>
    </PageFrame>
  );
}

/**
 * Keyed by uuid in the page, so going from one thing to another starts with no dialog open instead
 * of carrying over the state of the previous thing.
 */
function Thing({ thing }: { thing: ShoppingThing }) {
  const move = useMoveThing(thing);
  const research = useResearchInChat(thing);
  // One value for all three dialogs, so two can't be open at once. Each is mounted just while its
  // name is set.
  const [dialog, setDialog] = useState<'bought' | 'option' | 'edit'>();
  const close = () => setDialog(undefined);
  const isNeed = thing.kind === 'need';
  const isBought = thing.stage === 'bought';
  // The hook must stay first in this condition. After `isNeed &&` it would be skipped for items,
  // and React needs the same hooks in the same order on each render. When this is false and the
  // thing isn't bought, the same buttons appear below the content instead.
  const actsInHeader = useWideScreen() && isNeed && !isBought;
  // `PriceHistory` needs an option, so an item without a shown one gets "No prices yet" instead.
  const product = isNeed ? undefined : shownOption(thing);
  const question = thing.top_question;

  // Made once and placed either in the header or at the bottom, so both places behave alike. It is
  // busy while a purchase is under way, and `ThingPurchases` is then already shown although the
  // stage isn't "bought" yet.
  const boughtIt = (
    <Button busy={isBeingBought(thing)} onClick={() => setDialog('bought')}>
      Bought it
    </Button>
  );
  // The arrow function matters: passing `research` itself would hand it the click event as the
  // question, in place of the default text.
  const researchInChat = (
    <Button variant="link" onClick={() => research()}>
      <MessageCircle size={16} aria-hidden="true" />
      Research in chat
    </Button>
  );

  return (
    <>
      {product?.photo_url && (
        <ThingPicture size="wide" src={product.photo_url} name={product.name} icon={thing.icon} />
      )}
      <ThingHeader
        thing={thing}
        actions={
          actsInHeader && (
            <>
              {researchInChat}
              {boughtIt}
            </>
          )
        }
        onMove={move.mutate}
        onEdit={() => setDialog('edit')}
      />
      <SaveFailure saving={move}>Could not save.</SaveFailure>
      {(isBought || isBeingBought(thing)) && <ThingPurchases thing={thing} />}
      {!isBought && (
        <>
          {question && (
            <button
              type="button"
              className={classes(look.row, styles.question)}
              onClick={() => research(question)}
            >
              <span className={look.texts}>
                <strong>{question}</strong>
                {thing.top_question_reason && (
                  <span className={styles.reason}>{thing.top_question_reason}</span>
                )}
              </span>
              <ChevronRight size={18} aria-hidden="true" />
            </button>
          )}
          {isNeed ? (
            <NeedResearch thing={thing} onAdd={() => setDialog('option')} />
          ) : (
            <>
              <ThingLines thing={thing} />
              {product ? (
                <PriceHistory thing={thing} option={product} />
              ) : (
                <p className={look.muted}>No prices yet</p>
              )}
            </>
          )}
          {!actsInHeader && (
            <div className={look.actions}>
              {boughtIt}
              {!isNeed && (
                <Button variant="link" busy={move} onClick={() => move.mutate('others')}>
                  Look at others
                </Button>
              )}
              {researchInChat}
            </div>
          )}
        </>
      )}
      {dialog === 'bought' && <BoughtDialog thing={thing} onClose={close} />}
      {dialog === 'option' && <AddOptionDialog thing={thing} onClose={close} />}
      {dialog === 'edit' && <EditThingDialog thing={thing} onClose={close} />}
    </>
  );
}

/** Opens Chat with a draft about the thing. It isn't sent yet. */
function useResearchInChat({ uuid, title }: ShoppingThing) {
  // Takes the navigate function once per render and returns the function that the buttons call.
  // Nothing is saved on the way: the draft travels in the navigation state.
  const navigate = useNavigate();
  // Without an argument, a thing titled "Desk lamp" gives "Research Desk lamp." The top question,
  // when pressed, replaces that sentence.
  return (question = `Research ${title}.`) => {
    // The question comes first, then a blank line and the thing's path. The path carries the uuid,
    // so the thing can be found even if another has the same title.
    const text = `${question}\n\nShopping: /shopping/${uuid}. Read this thing with read_shopping_thing first, keeping its lines, options and ruled-out reasons.`;
    const skill = { name: 'shopping', title: 'Shopping' };
    navigate('/chat', { state: chatHandoffState({ kind: 'draft', text, skill }) });
  };
}
