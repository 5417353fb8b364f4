import { useIsBusy } from '#/api/waiting.ts';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useAtRestOnPage } from '#/ui/page/rest.ts';
import { type CompanyMove, useCompanyCatalogue, useMoveCompanies } from '../client.ts';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { type CompanyCatalogue, shelfForRuleKind } from '../records.ts';
import { namesOf } from '../texts.ts';
import styles from './NeedsYouPanel.module.css';

const chore = classes(look.pressable, look.spread, styles.chore);

/** The two kinds of chores found by looking through the whole catalogue. */
export function NeedsYouPanel() {
  const catalogue = useCompanyCatalogue();
  return (
    // The page already reports a failure. The guess is half the height of two chores, since many catalogues have none.
    <Loaded
      read={{ ...catalogue, isError: false }}
      loading={null}
      failed="what needs you"
      guess={76}
    >
      {({ companies }) => <Chores companies={companies} />}
    </Loaded>
  );
}

function Chores({ companies }: Pick<CompanyCatalogue, 'companies'>) {
  const moving = useMoveCompanies();
  const isMoving = useIsBusy(moving);
  const matches = companies.flatMap((company): CompanyMove[] => {
    const { shelf, rule } = company;
    if (shelf !== 'undecided' || !rule) return [];
    const { kind, uuid: rule_uuid, name: why } = rule;
    return [[company, { shelf: shelfForRuleKind(kind), rule_uuid, why }]];
  });
  const unchecked = companies.filter(({ shelf, careers_url }) => shelf === 'watch' && !careers_url);
  // A chore comes and goes only once the presses rest: a second one would already send the next chore to the
  // chat, and the companies below would slip under the finger.
  const atRest = useAtRestOnPage({
    hasMatches: matches.length > 0,
    hasUnchecked: unchecked.length > 0,
  });
  if (!atRest.hasMatches && !atRest.hasUnchecked) return null;

  return (
    <section className={styles.panel} aria-label="Needs you">
      <h2 className={look.heading}>Needs you</h2>
      {atRest.hasMatches && (
        <button
          type="button"
          className={classes(chore, matches.length === 0 && styles.done)}
          disabled={isMoving}
          onClick={() => {
            // The matches are all that is left to move.
            moving.reset();
            moving.mutate(matches);
          }}
        >
          {plural(matches.length, 'matches a rule but is', 'match a rule but are')} still to look at{' '}
          <b>Move them ›</b>
        </button>
      )}
      {atRest.hasUnchecked && (
        <ChatPromptLink
          send
          className={classes(chore, unchecked.length === 0 && styles.done)}
          text={`Find and save careers pages for these watched companies: ${namesOf(unchecked)}.`}
        >
          {plural(unchecked.length, 'watched company needs', 'watched companies need')} a careers
          page <b>Find them ›</b>
        </ChatPromptLink>
      )}
      <SaveFailureLine saving={moving}>Could not move all rule matches. Try again.</SaveFailureLine>
    </section>
  );
}
