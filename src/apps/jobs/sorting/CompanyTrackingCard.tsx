/*
 * Picks the block to draw by its kind. A breakdown needs only its shelf and the disabled flag,
 * while the other kinds go through WithCatalogue, which reads the catalogue and hands its
 * companies and totals on. All props other than the block travel together as one reply object.
 */
import type {
  BreakdownBlock,
  CompanyTrackingBlock,
  CompanyTrackingCardProps,
} from '#/ui/app/reply.ts';
import { classes } from '#/ui/kit/classes.ts';
import { useCompanyCatalogue } from '../client.ts';
import { JobsLoadState } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { CompaniesBySectorBlock } from './CompaniesBySectorBlock.tsx';
import { CompanyMovesBlock } from './CompanyMovesBlock.tsx';
import { CompanyShelvingBlock } from './CompanyShelvingBlock.tsx';
import { CompanySortingBlock } from './CompanySortingBlock.tsx';
import styles from './cards.module.css';
import type { JobsReply } from './useJobsReply.tsx';

/** The card shown below a reply in which the assistant has worked on companies. */
export function CompanyTrackingCard({ block, ...reply }: CompanyTrackingCardProps) {
  return (
    <div className={classes(look.text, look.stack, styles.card)}>
      {block.kind === 'jobs_breakdown' ? (
        <CompaniesBySectorBlock shelf={block.shelf} disabled={reply.disabled} />
      ) : (
        <WithCatalogue block={block} reply={reply} />
      )}
    </div>
  );
}

/**
 * Is a component of its own so that the catalogue hook runs only for the kinds that need it. Hooks
 * can't be called conditionally inside the card itself.
 */
function WithCatalogue({
  block,
  reply,
}: {
  block: Exclude<CompanyTrackingBlock, BreakdownBlock>;
  reply: JobsReply;
}) {
  return (
    <JobsLoadState read={useCompanyCatalogue()}>
      {({ companies, totals }) => {
        // Each case narrows the block to the type its component takes. There is no default, so a
        // kind without a case here would draw nothing.
        switch (block.kind) {
          case 'jobs_companies':
            return <CompanyShelvingBlock block={block} companies={companies} reply={reply} />;
          case 'jobs_sorting':
            return <CompanySortingBlock block={block} companies={companies} reply={reply} />;
          case 'jobs_shelved':
            return (
              <CompanyMovesBlock
                block={block}
                companies={companies}
                totals={totals}
                disabled={reply.disabled}
              />
            );
        }
      }}
    </JobsLoadState>
  );
}
