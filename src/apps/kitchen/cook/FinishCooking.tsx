/*
 * Collects what should happen after cooking, and sends it as one request. The choices are kept as
 * typed in a form draft, and each render turns them into a request, or into null while a needed
 * number is invalid. The button needs both that request and a stock check that allows cooking.
 * Once it is sent, the choices are locked and the user is taken back to the recipe, which learns
 * through the navigation state what was done.
 */
import { onlineManager } from '@tanstack/react-query';
import { useNavigate } from 'react-router';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { parsePositiveNumber } from '../amounts.ts';
import { useCookRecipe, useIsCooking, useRecipeCookability } from '../recipes/client.ts';
import { type Cooked, type Cooking, type Recipe, recipePage } from '../recipes/records.ts';
import { type StoragePlace, storagePlaces } from '../records.ts';
import { parsePortions, placeWord } from '../stock/records.ts';
import styles from './cook.module.css';

/**
 * The numbers are texts, since they hold what is typed, even if it is invalid for the moment. The
 * cast keeps "place" from being inferred as any string, which the request would not accept.
 */
const firstChoices = {
  logged: true,
  servings: '1',
  leftovers: false,
  portions: '2',
  place: 'fridge' as StoragePlace,
};

/**
 * The places get other labels than in the shared list, because here they end the sentence
 * "portions in the …".
 */
const places = storagePlaces.map(({ value }) => ({ value, label: placeWord(value) }));

/** Takes the ingredients out of stock, logs the meal and stores the leftovers. */
export function FinishCooking({ recipe }: { recipe: Recipe }) {
  const navigate = useNavigate();
  const check = useRecipeCookability(recipe.id);
  // The recipe's id is part of the name, so the choices for two recipes are kept apart.
  const form = useForm(firstChoices, { keptAs: `cooking ${recipe.id}` });
  const { draft, change } = form;
  const finishing = useCookRecipe(recipe, { form });
  // Worked out on each render, so the button follows the typing at once.
  const cooking = cookingOf(recipe, draft);
  // Don't warn about missing stock that was used up by finishing this recipe.
  const isFinishing = useIsCooking(recipe.id) || finishing.isSuccess;
  // Looks for the presence of the keys, not their values, so a choice that is off must leave its
  // key out of the request entirely. With both off, the state says that nothing was logged or
  // stored.
  const finish = (sent: Cooking) => {
    const cooked: Cooked = {
      logged: 'log_servings' in sent,
      leftovers: 'create_prepared_food' in sent,
    };
    // The recipe page replaces this one in the history, so "Back" doesn't return to a form that
    // has already been sent.
    finishing.mutate(sent, () =>
      navigate(recipePage(recipe.id), {
        replace: true,
        // While it waits for the network, nothing is cooked yet.
        state: onlineManager.isOnline() ? { cooked } : undefined,
      }),
    );
  };

  // The warning appears only when the check says false, as a check that is loading or has failed
  // has its own message. While finishing, the button skips its stock condition: the cooking itself
  // may use up the stock, and the button should go on showing its progress instead of turning
  // disabled.
  return (
    <>
      {check.isPending && <LoadingLine>Checking your stock…</LoadingLine>}
      {check.isLoadingError && (
        <Failure action={{ label: 'Try again', run: check.refetch }}>
          Stock could not be checked, so finishing is off.
        </Failure>
      )}
      {check.data?.can_cook_now === false && !isFinishing && (
        <Notice tone="warning">
          Not enough stock to cook this yet, so finishing is off. You can still follow the method;
          the ingredients show what is missing.
        </Notice>
      )}
      <SectionCard title="When you finish" label="When you finish" className={styles.finish}>
        <div className={styles.choice} inert={isFinishing}>
          <Checkbox
            label="Log this meal to today’s macros"
            checked={draft.logged}
            onChange={(logged) => change({ logged })}
          />
          {draft.logged && (
            <div className={styles.detail}>
              <NumberInput
                size="sm"
                aria-label="Servings to log"
                error={parsePositiveNumber(draft.servings) === null}
                value={draft.servings}
                onChange={(servings) => change({ servings })}
              />
              servings eaten
            </div>
          )}
        </div>
        <div className={styles.choice} inert={isFinishing}>
          <Checkbox
            label="Keep leftovers in stock"
            checked={draft.leftovers}
            onChange={(leftovers) => change({ leftovers })}
          />
          {draft.leftovers && (
            <div className={styles.detail}>
              <NumberInput
                whole
                size="sm"
                aria-label="Leftover portions"
                error={parsePortions(draft.portions) === null}
                value={draft.portions}
                onChange={(portions) => change({ portions })}
              />
              portions in the
              <Select
                size="sm"
                aria-label="Where the leftovers go"
                options={places}
                value={draft.place}
                onChange={(place) => change({ place })}
              />
            </div>
          )}
        </div>
        <SaveFailure saving={finishing}>Could not finish cooking. Try again.</SaveFailure>
        <div className={styles.end}>
          <Text size="sm" color="subtle">
            Uses the soonest-expiring stock first.
          </Text>
          <CancelButton form={form} />
          <Button
            disabled={!isFinishing && !(cooking && check.data?.can_cook_now)}
            loading={isFinishing}
            onClick={() => cooking && finish(cooking)}
          >
            Finish and update stock
          </Button>
        </div>
      </SectionCard>
    </>
  );
}

/** Null while a required number is invalid. */
function cookingOf(recipe: Recipe, choices: typeof firstChoices): Cooking | null {
  // Undefined means that the choice is off, null that its number is invalid. An unreadable number
  // of servings therefore doesn't block finishing once logging is unticked.
  const servings = choices.logged ? parsePositiveNumber(choices.servings) : undefined;
  // As with the servings, the portions are not even parsed while leftovers are off.
  const portions = choices.leftovers ? parsePortions(choices.portions) : undefined;
  // Compares with null exactly, since undefined is a valid outcome here.
  if (servings === null || portions === null) return null;
  // Spreading undefined adds no keys. The first choices, with logging on, "1" serving and
  // leftovers off, give just recipe_id and log_servings: 1; the "2" portions in the draft are
  // ignored. The leftovers take the recipe's name.
  return {
    recipe_id: recipe.id,
    ...(servings && { log_servings: servings }),
    ...(portions && {
      create_prepared_food: true,
      prepared_food_name: recipe.name,
      prepared_food_portions: portions,
      prepared_food_location: choices.place,
    }),
  };
}
