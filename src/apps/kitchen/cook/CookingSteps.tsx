/*
 * Shows a recipe's method one step at a time, with a tick for each step and the ingredients on
 * request. The position, the ticks and the open ingredients live in this component's state, so
 * they are lost when it unmounts. The shown step is worked out anew on each render from the
 * position and the current number of steps.
 */
import { useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { RecipeIngredientsSection } from '../recipes/RecipeIngredientsSection.tsx';
import type { Cookability, Recipe } from '../recipes/records.ts';
import styles from './cook.module.css';

export interface CookingStepsProps {
  recipe: Recipe;
  /**
   * Undefined if the stock check failed. The steps don't need it; it is handed on to the
   * ingredients.
   */
  cookability: Cookability | undefined;
}

export function CookingSteps({ recipe, cookability }: CookingStepsProps) {
  // The step last asked for, counted from 0. It may lie beyond the end if the recipe has become
  // shorter, so read "step" instead.
  const [position, setPosition] = useState(0);
  // Indexes of the ticked steps, not their texts, since two steps may read the same.
  const [done, setDone] = useState<number[]>([]);
  const [showsIngredients, setShowsIngredients] = useState(false);
  const steps = recipe.instructions ?? [];
  // Stays 0 for a recipe without steps, where the length minus 1 would give -1.
  const last = Math.max(0, steps.length - 1);
  // If a refetch cuts five steps to three while position is 4, last is 2 and the third step is
  // shown. "Previous" and "Next" count from this value, so "Previous" then goes straight to the
  // second step.
  const step = Math.min(position, last);

  return (
    <>
      <SectionCard label="Cooking method">
        <div className={styles.step} aria-live="polite" aria-atomic="true">
          {steps.length > 0 && (
            <h2>
              Step {step + 1} of {steps.length}
            </h2>
          )}
          {/* All in one place, as high as the longest: "Next" stays where it is pressed. */}
          <div className={styles.texts}>
            {steps.map((text, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two steps may be identical.
              <p key={index} data-shown={index === step}>
                {text}
              </p>
            ))}
            {steps.length === 0 && <p data-shown>This recipe has no written method.</p>}
          </div>
        </div>
        {steps.length > 0 && (
          <Checkbox
            label="Step done"
            checked={done.includes(step)}
            onChange={(isDone) =>
              setDone(isDone ? [...done, step] : done.filter((one) => one !== step))
            }
          />
        )}
        <div className={styles.moves}>
          {steps.length > 1 && (
            <>
              <Button variant="ghost" disabled={step === 0} onClick={() => setPosition(step - 1)}>
                Previous
              </Button>
              <Button disabled={step === last} onClick={() => setPosition(step + 1)}>
                Next
              </Button>
            </>
          )}
          <Button
            variant="ghost"
            aria-expanded={showsIngredients}
            onClick={() => setShowsIngredients(!showsIngredients)}
          >
            Ingredients
          </Button>
        </div>
      </SectionCard>
      {showsIngredients && <RecipeIngredientsSection recipe={recipe} cookability={cookability} />}
    </>
  );
}
