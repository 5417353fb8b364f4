/*
 * Lists the ingredients with a search, a category filter and a few actions for each. Once loaded,
 * an empty catalogue gets an invitation to add something; otherwise the list is sorted, filtered,
 * and cut to the number of rows that the growing list allows. Each row keeps track of its own open
 * dialog, so opening one doesn't render the rest of the list again.
 */
import { Apple, BookOpen, Pencil, SearchX, Trash2 } from 'lucide-react';
import { memo, useDeferredValue, useMemo, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { Select } from '#/ui/kit/Select.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { IngredientIcon } from '../ingredientIcons/IngredientIcon.tsx';
import { categoryLabel, containsSearch, ingredientCategories, sortedByName } from '../records.ts';
import styles from './catalog.module.css';
import { useDeleteIngredient, useIngredientsAsLeft } from './client.ts';
import { IngredientFormDialog } from './IngredientFormDialog.tsx';
import { IngredientNutritionDialog } from './IngredientNutritionDialog.tsx';
import type { Ingredient } from './records.ts';

/**
 * An empty catalogue is handled here, before any filter exists. "No ingredients match" further
 * down therefore means that there are ingredients, but the search or the category excludes them
 * all.
 */
export function IngredientList({ onAdd }: { onAdd: () => void }) {
  return (
    <Loaded
      read={useIngredientsAsLeft()}
      loading="Loading ingredients…"
      failed="Could not load ingredients. Reload to try again."
    >
      {(ingredients) =>
        ingredients.length ? (
          <FoundIngredients ingredients={ingredients} />
        ) : (
          <SectionCard label="Ingredients">
            <EmptyState
              icon={BookOpen}
              title="No ingredients yet"
              action={<Button onClick={onAdd}>Add ingredient</Button>}
            >
              Add the ingredients you cook with. Stock, recipes and shopping lists all refer to
              them.
            </EmptyState>
          </SectionCard>
        )
      }
    </Loaded>
  );
}

/**
 * The filters live here rather than in the parent, so they start afresh whenever this part is
 * mounted again.
 */
function FoundIngredients({ ingredients }: { ingredients: Ingredient[] }) {
  const [typed, setTyped] = useState('');
  // What was last selected, which may no longer be on offer. Filter by `category` below instead.
  const [chosen, setChosen] = useState('');
  // The box shows `typed` at once, while the list follows with this later value, so typing stays
  // quick with a long catalogue.
  const search = useDeferredValue(typed);
  const sorted = useMemo(() => sortedByName(ingredients), [ingredients]);
  // Offers only categories that have an ingredient, in the order of `ingredientCategories`. The
  // whole catalogue is examined, not the matches, so the options don't change while one types.
  const inUse = ingredientCategories.filter(({ value }) =>
    sorted.some((one) => one.category === value),
  );
  // The last ingredient of the selected category may have been deleted.
  const category = inUse.find(({ value }) => value === chosen)?.value ?? '';
  // Both conditions must hold. Without a category, only the search counts.
  const found = sorted.filter(
    (one) => (!category || one.category === category) && containsSearch(one.name, search),
  );
  // Counts the matches, not the catalogue. `of` is built from the same category and deferred
  // search as `found`, so it changes together with the list it describes.
  const { shown, end } = useGrowingList(found.length, { of: `${category} ${search}` });

  return (
    <>
      <div className={styles.filters}>
        <SearchBox label="Search ingredients" value={typed} onChange={setTyped} />
        <Select
          aria-label="Category"
          options={[{ value: '', label: 'All categories' }, ...inUse]}
          value={category}
          onChange={setChosen}
        />
      </div>
      <SectionCard label="Ingredients" flush>
        {!found.length && <EmptyState icon={SearchX} title="No ingredients match" />}
        <ul>
          {found.slice(0, shown).map((ingredient) => (
            <IngredientRow key={ingredient.id} ingredient={ingredient} />
          ))}
        </ul>
        {end}
      </SectionCard>
    </>
  );
}

/**
 * Each typed letter renders the parent again, and `memo` spares the rows whose ingredient is still
 * the same object. An ingredient changed in place would thus not show its new values.
 */
const IngredientRow = memo(function IngredientRow({ ingredient }: { ingredient: Ingredient }) {
  // `keeps` is compared with null below, so a shelf life of 0 days is still mentioned.
  const { name, category, default_unit, default_shelf_life_days: keeps } = ingredient;
  // A single value for all three dialogs, so a row has at most one open. The shortcut button and
  // the menu item for nutrition set the same one.
  const [dialog, setDialog] = useState<keyof typeof dialogs>();
  // The dialog is mounted only while it is open, so every opening starts with new state, taken
  // from the ingredient as it is then.
  const Dialog = dialog && dialogs[dialog];
  // While `isUnsaved` holds for its id, the row is visible but inert: neither the shortcut nor the
  // menu can be clicked or focused.
  return (
    <li className={rows.sectionRow} inert={isUnsaved(ingredient.id)}>
      <IngredientIcon name={name} category={category} />
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{name}</span>
        <PartsLine
          parts={[
            categoryLabel(category),
            `measured in ${default_unit}`,
            keeps !== null && `keeps ${plural(keeps, 'day')}`,
          ]}
        />
      </div>
      <div className={rows.sectionRowEnd}>
        <Button
          variant="ghost"
          size="sm"
          className={styles.shortcut}
          aria-label={`Edit nutrition for ${name}`}
          onClick={() => setDialog('nutrition')}
        >
          Nutrition
        </Button>
        <MoreMenu label={`More for ${name}`}>
          <MenuItem icon={<Pencil size={16} />} onSelect={() => setDialog('edit')}>
            Edit
          </MenuItem>
          <MenuItem icon={<Apple size={16} />} onSelect={() => setDialog('nutrition')}>
            Nutrition
          </MenuItem>
          <MenuItem danger icon={<Trash2 size={16} />} onSelect={() => setDialog('delete')}>
            Delete
          </MenuItem>
        </MoreMenu>
      </div>
      {Dialog && <Dialog ingredient={ingredient} onClose={() => setDialog(undefined)} />}
    </li>
  );
});

/**
 * The row passes just `ingredient` and `onClose`, so a dialog added here must manage with these
 * two. The keys are the names that `setDialog` accepts. Standing below the row is fine, as the row
 * reads this only when it renders.
 */
const dialogs = {
  edit: IngredientFormDialog,
  nutrition: IngredientNutritionDialog,
  delete: DeleteIngredientDialog,
};

/**
 * The id is given to the hook, so the call itself carries no value. After a failure the advice is
 * dropped, so that it doesn't stand beside the failure text, which names the likely reason.
 */
function DeleteIngredientDialog(props: { ingredient: Ingredient; onClose: () => void }) {
  const { ingredient, onClose } = props;
  const deleting = useDeleteIngredient(ingredient.id);
  return (
    <ConfirmDialog
      title={`Delete ${ingredient.name}?`}
      cancelLabel="Keep it"
      saving={deleting}
      failureText="It could not be deleted. It may still be used by stock, recipes or lists."
      onConfirm={() => deleting.mutate(undefined, onClose)}
      onClose={onClose}
    >
      {!deleting.error &&
        'Only delete ingredients you no longer use in stock, recipes or shopping lists.'}
    </ConfirmDialog>
  );
}
