/*
 * Lets the user settle a shelf for each company in a block, then saves them all in one go. The
 * rows are worked out on each render from the block's entries, the catalogue and the user's own
 * choices, and the list, the tally and the save all read those rows. Once there is a summary, from
 * this card's own save or from a later message in the chat, the list gives way to a link and can't
 * be edited any more.
 */
import { useState } from 'react';
import { type CompanyShelf, companyShelves, type SortingBlock } from '#/ui/app/reply.ts';
import { Button } from '#/ui/kit/Button.tsx';
import look from '../jobs.module.css';
import { interestLevelLabel, type ListedCompany } from '../records.ts';
import { CompanyLine, SeeThemLink } from './CardParts.tsx';
import styles from './cards.module.css';
import { tallyText, withCompanies } from './summaries.ts';
import { type JobsReply, useJobsReply } from './useJobsReply.tsx';

interface CompanySortingBlockProps {
  block: SortingBlock;
  companies: ListedCompany[];
  reply: JobsReply;
}

/** A batch of companies, each with a suggested shelf that the user can keep or change. */
export function CompanySortingBlock({ block, companies, reply }: CompanySortingBlockProps) {
  const { move, busy, saved, feedback } = useJobsReply(reply);
  // Holds only the shelves the user has changed, by company id. A row without a choice here falls
  // back to the suggested shelf.
  const [choices, setChoices] = useState<Record<string, CompanyShelf>>({});
  // Starts the reply that is sent, and is also how the card finds that reply again among later
  // messages. Both uses must keep the same text, or an answered card would open again.
  const opening = `Sorted ${block.title}: `;
  const summary = saved ?? reply.later?.find((text) => text.startsWith(opening));
  // Entries without a company in the catalogue are missing here, and Save stays disabled while
  // that is so: 4 rows for a block of 5 can't be saved.
  const rows = withCompanies(block.companies, companies).map((row) => ({
    ...row,
    shelf: choices[row.company_uuid] ?? row.suggested_shelf,
  }));
  const tally = tallyText(rows.map(({ shelf }) => shelf));
  const save = () => {
    // Sends the moves grouped by shelf, in the order of companyShelves, and not in the order of
    // the list.
    const inOrder = companyShelves.flatMap((shelf) => rows.filter((row) => row.shelf === shelf));
    move(
      inOrder.map(({ company, shelf }) => [company, { shelf }]),
      opening + tally,
    );
  };

  return (
    <>
      <div className={look.tight}>
        <b>{block.title}</b>
        <p className={look.subtle}>{summary ?? 'Press a shelf to change it, then save.'}</p>
      </div>
      {summary ? (
        <SeeThemLink />
      ) : (
        <>
          <ul className={look.list}>
            {rows.map(({ company, note, shelf }) => (
              <li key={company.uuid} className={styles.row}>
                <CompanyLine company={company} note={note} />
                <Button
                  variant="ghost"
                  size="sm"
                  className={styles.shelf}
                  aria-label={`Shelf for ${company.name}: ${interestLevelLabel(shelf)}`}
                  disabled={busy || reply.disabled}
                  onClick={() => setChoices({ ...choices, [company.uuid]: shelfAfter(shelf) })}
                >
                  {interestLevelLabel(shelf)}
                </Button>
              </li>
            ))}
          </ul>
          <div className={look.row}>
            <Button
              size="sm"
              disabled={reply.disabled || !reply.send || rows.length < block.companies.length}
              busy={busy}
              onClick={save}
            >
              Save {rows.length}
            </Button>
            <span className={look.subtle}>{tally}</span>
          </div>
        </>
      )}
      {feedback}
    </>
  );
}

/**
 * Wraps around: the index after the last shelf is out of range and gives undefined, so the first
 * shelf follows the last.
 */
const shelfAfter = (shelf: CompanyShelf): CompanyShelf =>
  companyShelves[companyShelves.indexOf(shelf) + 1] ?? companyShelves[0];
