/*
 * Reports companies that are already on their new shelf, with their logos, names and the shelf
 * totals. If the block suggests a rule, a switch lets the user keep it. The switch reads its
 * position from the saved rules, except during a save, when it shows the position that was asked
 * for.
 */
import { useState } from 'react';
import type { ShelvedBlock } from '#/ui/app/reply.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Switch } from '#/ui/kit/Switch.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useKeepRule, useRules } from '../client.ts';
import { CompanyLogo } from '../companies/CompanyLogo.tsx';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { shelfPath } from '../paths.ts';
import {
  interestLevelPhrase,
  type ListedCompany,
  ruleKindLabels,
  type ShelfTotals,
} from '../records.ts';
import { ShelfTotalsBar } from '../Totals.tsx';
import { namesOf } from '../texts.ts';
import { SeeThemLink } from './CardParts.tsx';
import styles from './cards.module.css';

interface CompanyMovesBlockProps {
  block: ShelvedBlock;
  companies: ListedCompany[];
  totals: ShelfTotals;
  disabled: boolean;
}

/** The companies that the assistant has already moved. */
export function CompanyMovesBlock({ block, companies, totals, disabled }: CompanyMovesBlockProps) {
  // The moved companies follow the order of the companies passed in, not of the block. A uuid
  // without a company there is left out, so 5 uuids with 4 matches are reported as 4.
  const uuids = new Set(block.company_uuids);
  const moved = companies.filter(({ uuid }) => uuids.has(uuid));
  return (
    <section className={look.stack} aria-label="Company moves">
      <b>✓ {dotted(`${moved.length} ${interestLevelPhrase(block.shelf)}`, block.why)}</b>
      <div className={styles.logos}>
        {moved.map(({ uuid, name }) => (
          <CompanyLogo key={uuid} uuid={uuid} name={name} size={24} />
        ))}
      </div>
      <p className={look.subtle}>{namesOf(moved)}</p>
      {block.suggested_rule && (
        <SuggestedRuleSwitch rule={block.suggested_rule} disabled={disabled} />
      )}
      <ShelfTotalsBar totals={totals} />
      <SeeThemLink to={shelfPath(block.shelf)} />
    </section>
  );
}

interface SuggestedRuleSwitchProps {
  rule: NonNullable<ShelvedBlock['suggested_rule']>;
  disabled: boolean;
}

/** It can only be turned off again if it was turned on here: the user may have had that rule before. */
function SuggestedRuleSwitch({ rule, disabled }: SuggestedRuleSwitchProps) {
  const { name, looks_for, kind } = rule;
  const rules = useRules();
  const saving = useKeepRule();
  // Kept only while this component is mounted. After that, a rule that is there counts as the
  // user's own and the switch is locked.
  const [isOurs, setOurs] = useState(false);
  // Names are compared without regard to case, so "Remote" matches "remote". Until the rules are
  // read this is false, and the switch stays disabled.
  const isThere = rules.data?.some((one) => one.name.toLowerCase() === name.toLowerCase()) ?? false;
  return (
    <>
      <div className={classes(styles.row, styles.rule)}>
        <span className={classes(look.tight, styles.words)}>
          <b>Keep {name} as a rule</b>
          <span className={look.subtle}>{dotted(ruleKindLabels[kind], looks_for)}</span>
        </span>
        <Switch
          label={`Save ${name} rule`}
          checked={saving.isPending ? saving.variables.to.isKept : isThere}
          disabled={disabled || !rules.data || (isThere && !isOurs)}
          onChange={(isKept) => {
            // Without this, the switch would lock as soon as the new rule appears in the list.
            setOurs(true);
            saving.mutate({ rule, from: { isKept: !isKept }, to: { isKept } });
          }}
        />
      </div>
      <SaveFailureLine saving={[saving, { error: rules.isLoadingError }]}>
        Could not change the rule. Try again.
      </SaveFailureLine>
    </>
  );
}
