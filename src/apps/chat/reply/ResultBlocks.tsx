/*
 * Reads typed blocks out of the tool steps of a reply and draws them as lists of cards: viewing
 * first, then companies, then shopping. The checks on the data are in `blocks.ts`, and the card
 * components come from `useApps().reply`; a list whose component is absent is left out. What a
 * card needs to answer in the chat reaches it through `ReplyToolsContext`, but only once the reply
 * has its finishing time.
 */
import { createContext, type ReactNode, Suspense, useContext, useMemo } from 'react';
import { useApps } from '#/ui/app/knownApps.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import type { ChatMessage, ChatToolStep } from '../records.ts';
import {
  jobsBlockOfStep,
  mergeShoppingBlocks,
  shoppingBlockKey,
  watchRecommendationOfStep,
} from './blocks.ts';
import styles from './ResultBlocks.module.css';

/** Lets a card reply in its conversation. */
export interface ReplyTools {
  /**
   * Absent where nothing can be sent, so a card has to check for it as well as for `disabled`.
   */
  send?: (text: string) => Promise<boolean>;
  disabled: boolean;
  messages: readonly ChatMessage[];
}

/**
 * Serves both as the context's default, for replies drawn outside a provider, and as the state of
 * an unfinished reply.
 */
const switchedOff: ReplyTools = { disabled: true, messages: [] };

/** A context, so that only the cards re-render when the chat becomes busy, and not the turns. */
export const ReplyToolsContext = createContext(switchedOff);

interface ResultBlocksProps {
  steps: readonly ChatToolStep[];
  /** When their reply was finished. Until then the cards are disabled. */
  finishedAt?: string;
}

/** The cards that other apps provide for the results of their tools. */
export function ResultBlocks({ steps, finishedAt }: ResultBlocksProps) {
  const { WatchRecommendationCard, CompanyTrackingCard, ShoppingMonthCard, ShoppingThingBlock } =
    useApps().reply;
  // Parsing the outputs is repeated only when `steps` is a new array, not when the conversation's
  // context changes.
  const { watch, jobs, shopping } = useMemo(() => blocksOf(steps), [steps]);
  const conversation = useContext(ReplyToolsContext);
  const { send, disabled, messages } = finishedAt ? conversation : switchedOff;
  // What the user wrote after this reply, oldest or newest first as `messages` has it. The times
  // are compared as texts, so both must have the same format. Without `finishedAt` the messages
  // are already empty, and the blank text only satisfies the types.
  const later = () =>
    messages
      .filter(({ role, created_at }) => role === 'user' && created_at > (finishedAt ?? ''))
      .map(({ content }) => content);

  return (
    <>
      {WatchRecommendationCard && (
        <Cards label="Viewing recommendations" blocks={watch}>
          {(card) => <WatchRecommendationCard card={card} />}
        </Cards>
      )}
      {CompanyTrackingCard && (
        <Cards label="Company tracking" blocks={jobs}>
          {(block, id) => (
            <CompanyTrackingCard
              id={id}
              block={block}
              send={send}
              disabled={disabled}
              later={later()}
            />
          )}
        </Cards>
      )}
      {ShoppingMonthCard && ShoppingThingBlock && (
        <Cards label="Shopping" blocks={shopping}>
          {(block) =>
            block.show === 'month' ? (
              <ShoppingMonthCard month={block.month} chat />
            ) : (
              <ShoppingThingBlock block={block} disabled={disabled} />
            )
          }
        </Cards>
      )}
    </>
  );
}

function blocksOf(steps: readonly ChatToolStep[]) {
  // Gives one entry for each step that yields a block and none for the others. The step's id is
  // the key, and the company card also receives it as its `id`.
  const byStep = <Block,>(blockOf: (step: ChatToolStep) => Block | undefined) =>
    steps.flatMap((step) => {
      const block = blockOf(step);
      return block ? [{ key: step.id, block }] : [];
    });
  // Shopping blocks are merged across steps, so they are keyed by item or month: a later step that
  // touches the same item updates its card instead of adding another.
  return {
    watch: byStep(watchRecommendationOfStep),
    jobs: byStep(jobsBlockOfStep),
    shopping: mergeShoppingBlocks(steps).map((block) => ({ key: shoppingBlockKey(block), block })),
  };
}

interface CardsProps<Block> {
  label: string;
  blocks: { key: string; block: Block }[];
  children: (block: Block, key: string) => ReactNode;
}

/**
 * The boundary and the loading line are inside the loop, so a card that throws or is still loading
 * leaves its neighbours on screen.
 */
function Cards<Block>({ label, blocks, children: draw }: CardsProps<Block>) {
  if (blocks.length === 0) return null;
  return (
    <ol className={styles.cards} aria-label={label} data-reply-cards>
      {blocks.map(({ key, block }) => (
        <li key={key}>
          <ErrorBoundary fallback={<Notice tone="error">Could not show this card.</Notice>}>
            <Suspense fallback={<LoadingLine>Loading…</LoadingLine>}>{draw(block, key)}</Suspense>
          </ErrorBoundary>
        </li>
      ))}
    </ol>
  );
}
