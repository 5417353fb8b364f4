/*
 * Suggests recipes that fit the stock, with a price filter in the header. The chosen cap is an
 * argument of `useRecipeSuggestions`, so a new choice changes what is read instead of filtering
 * the list here. The answer has two groups, of which up to four cookable ideas and up to three
 * nearly cookable ones are drawn by `Ideas`. If both are empty, the text depends on the cap, since
 * a higher price may bring ideas back.
 */
import { CookingPot } from 'lucide-react';
import { useState } from 'react';
import { Select } from '#/ui/kit/Select.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useRecipeSuggestions } from '../recipes/client.ts';
import type { RecipeSuggestion } from '../recipes/records.ts';
import { CookingIdeaRow } from './CookingIdeaRow.tsx';
import styles from './today.module.css';

/**
 * Prices stay strings for the select and become numbers only for the read: '1.5' is labelled "Up
 * to €1.5 a serving" and passed on as 1.5.
 */
const servingPriceCaps = [
  { value: '', label: 'Any price' },
  ...['1.5', '2', '3', '5'].map((value) => ({ value, label: `Up to €${value} a serving` })),
];

export function WhatToCookCard() {
  // Held only in this component, so the choice is gone once the card unmounts.
  const [cap, setCap] = useState('');
  return (
    <SectionCard
      title="What to cook"
      label="What to cook"
      action={
        <div>
          <Select
            size="sm"
            aria-label="Price per serving"
            options={servingPriceCaps}
            value={cap}
            onChange={setCap}
          />
        </div>
      }
    >
      <Loaded
        read={useRecipeSuggestions(cap ? Number(cap) : null)}
        loading="Matching recipes to your stock…"
        failed="Could not load cooking ideas. Reload to try again."
      >
        {({ cookable, almost_cookable: near }) =>
          cookable.length || near.length ? (
            <>
              <Ideas heading="Ready now" ideas={cookable.slice(0, 4)} ready />
              <Ideas heading="One small shop away" ideas={near.slice(0, 3)} ready={false} />
            </>
          ) : (
            <EmptyState
              icon={CookingPot}
              title={cap ? 'Nothing within this price' : 'No recipe fits your stock yet'}
            >
              {cap
                ? 'Choose a higher price or any price to see every idea.'
                : 'Add recipes or stock, and ideas appear here.'}
            </EmptyState>
          )
        }
      </Loaded>
    </SectionCard>
  );
}

/**
 * An empty group draws nothing, not even its heading. `ready` holds for the whole group and
 * decides where the button of each row leads.
 */
function Ideas(props: { heading: string; ideas: RecipeSuggestion[]; ready: boolean }) {
  const { heading, ideas, ready } = props;
  return (
    ideas.length > 0 && (
      <>
        <h3 className={styles.heading}>{heading}</h3>
        <ul className={styles.list}>
          {ideas.map((idea) => (
            <CookingIdeaRow key={idea.recipe_uuid} idea={idea} ready={ready} />
          ))}
        </ul>
      </>
    )
  );
}
