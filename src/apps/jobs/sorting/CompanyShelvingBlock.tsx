/*
 * Lets the user sort a list of companies by ticking them and pressing a shelf. The ticks start
 * from the block and are overridden by presses, and the chosen companies are sent through the jobs
 * reply together with a summary text. Once there is a summary, from that reply, from later
 * messages or from the shelves themselves, it replaces the whole card. The hooks are called above
 * that early return, because React needs the same ones on each render.
 */
import { Check } from 'lucide-react';
import { useState } from 'react';
import type { CompaniesBlock, CompanyShelf } from '#/ui/app/reply.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useRules } from '../client.ts';
import look from '../jobs.module.css';
import { interestLevelLabel, type ListedCompany, shelfForRuleKind } from '../records.ts';
import { CompanyLine, SeeThemLink } from './CardParts.tsx';
import styles from './cards.module.css';
import { shelvedText, shelvingSummary, withCompanies } from './summaries.ts';
import { type JobsReply, useJobsReply } from './useJobsReply.tsx';

interface CompanyShelvingBlockProps {
  block: CompaniesBlock;
  companies: ListedCompany[];
  reply: JobsReply;
}

/** A list of companies: the user ticks some and moves them to one of the offered shelves. */
export function CompanyShelvingBlock({ block, companies, reply }: CompanyShelvingBlockProps) {
  const { move, busy, saved, feedback } = useJobsReply(reply);
  const rules = useRules(Boolean(block.rule_uuid));
  // Holds only what the user has changed, by company uuid. A company that isn't in it keeps the
  // tick from the block, while a stored false still wins over a true there.
  const [ticks, setTicks] = useState<Record<string, boolean>>({});

  // The companies are drawn on the shelves to which they are being moved.
  const found = busy ? undefined : shelvingSummary(block, companies, reply.later ?? []);
  // The summary of this card's own save comes before one worked out from messages or shelves.
  const summary = saved ?? found;
  if (summary) {
    return (
      <>
        <b>✓ {summary}</b>
        <SeeThemLink />
        {feedback}
      </>
    );
  }

  const rows = withCompanies(block.companies, companies).map((row) => ({
    ...row,
    ticked: ticks[row.company_uuid] ?? row.ticked,
  }));
  const chosen = rows.flatMap(({ ticked, company }) => (ticked ? company : []));
  const rule = rules.data?.find(({ uuid }) => uuid === block.rule_uuid);
  // Shelving waits until each company in the block has a row and the block's rule, if it names
  // one, is found. With 2 rows for 3 companies the buttons stay disabled, so a partial list is
  // never moved.
  const isWhole = rows.length === block.companies.length && (!block.rule_uuid || rule);
  const canShelve = !reply.disabled && reply.send && isWhole && chosen.length > 0;
  const reason = dotted(block.rule_name, block.why);

  const shelve = (shelf: CompanyShelf) => {
    // The rule is recorded with the move only if its kind leads to the pressed shelf. For another
    // shelf it isn't the reason for the move.
    const rule_uuid = rule && shelfForRuleKind(rule.kind) === shelf ? rule.uuid : undefined;
    const why = block.why ?? block.rule_name;
    const kept = rows.filter(({ ticked }) => !ticked).map(({ company }) => company);
    // The text ends with the block's title, which lets shelvingSummary recognise it among later
    // messages and keep the card done. The unticked companies are passed to the text as well, as
    // the ones that were kept.
    move(
      chosen.map((company) => [company, { shelf, why, rule_uuid }]),
      `${shelvedText(shelf, chosen.length, kept)} · ${block.title}`,
    );
  };

  return (
    <>
      <div className={look.tight}>
        <p className={look.spread}>
          <b>{block.title}</b> <span className={look.figure}>{rows.length}</span>
        </p>
        {reason && <p className={look.subtle}>{reason}</p>}
      </div>
      {block.rule_uuid && rules.isError && (
        <ReadFailure isFirst={!rules.data} action={{ label: 'Retry', run: () => rules.refetch() }}>
          Could not read this rule.
        </ReadFailure>
      )}
      <div className={styles.rows}>
        {rows.map(({ company, note, ticked }) => (
          // biome-ignore lint/a11y/useSemanticElements: the whole row is the checkbox.
          <button
            key={company.uuid}
            type="button"
            role="checkbox"
            className={classes(look.pressable, styles.row)}
            aria-checked={ticked}
            disabled={busy || reply.disabled}
            onClick={() => setTicks({ ...ticks, [company.uuid]: !ticked })}
          >
            <CompanyLine company={company} note={note} />
            <span className={styles.tick}>
              {ticked && <Check size={14} strokeWidth={3} aria-hidden="true" />}
            </span>
          </button>
        ))}
      </div>
      <div className={look.row}>
        {block.offered_shelves.map((shelf, index) => (
          <Button
            key={shelf}
            variant={index === 0 ? 'primary' : 'secondary'}
            size="sm"
            disabled={!canShelve}
            busy={busy}
            onClick={() => shelve(shelf)}
          >
            {interestLevelLabel(shelf)} · {chosen.length}
          </Button>
        ))}
      </div>
      {feedback}
    </>
  );
}
