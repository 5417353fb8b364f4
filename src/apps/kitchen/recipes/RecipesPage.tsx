/*
 * Lists the cookbook with a search, four filters and a choice among followed creators. The chosen
 * filter lives in the address, while the search text and the creator are local state. Three reads
 * feed the page: the recipes, the suggestions that tell what can be cooked, and the followed
 * creators. The recipes are sorted, narrowed by filter and search, and drawn as cards, but the two
 * filters with reads of their own first wait for these in `OnceKnown`.
 */
import { BookOpen, Plus, SearchX } from 'lucide-react';
import { type ReactNode, useDeferredValue, useMemo, useState } from 'react';
import { Link, useSearchParams } from 'react-router';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { sortedByName } from '../records.ts';
import { useCookbook, useFollowedCreators, useRecipeSuggestions } from './client.ts';
import { RecipeCard } from './RecipeCard.tsx';
import styles from './RecipesPage.module.css';
import { type Recipe, recipeMatchesSearch } from './records.ts';

/**
 * The order here is the order of the buttons. `as const` keeps the values as literals, so `Show`
 * follows from this list, and a new entry won't compile until `belongs` has a rule for it.
 */
const shows = [
  { value: 'all', label: 'All' },
  { value: 'ready', label: 'Ready to cook' },
  { value: 'saved', label: 'Saved' },
  { value: 'followed', label: 'Followed creators' },
] as const;
type Show = (typeof shows)[number]['value'];

/** The cookbook. */
export function RecipesPage() {
  const [params, setParams] = useSearchParams();
  // A missing or unknown `show` in the address falls back to "all".
  const show = shows.find(({ value }) => value === params.get('show'))?.value ?? 'all';
  const [typed, setTyped] = useState('');
  const [creator, setCreator] = useState('');
  // The box shows `typed` at once, while the filtering uses this deferred copy, so a long list
  // doesn't hold up typing.
  const search = useDeferredValue(typed);
  const read = useCookbook();
  const readiness = useReadiness();
  const followed = useFollowedCreators();
  const recipes = useMemo(() => read.data && sortedByName(read.data), [read.data]);

  // One rule per filter, used for both the list and some of the counts. Before the followed
  // creators are loaded, no recipe belongs to "followed", and a recipe without a creator never
  // does. An empty `creator` stands for everyone.
  const belongs: Record<Show, (recipe: Recipe) => boolean> = {
    all: () => true,
    ready: ({ id }) => readiness.ready.has(id),
    saved: (recipe) => recipe.is_saved,
    followed: ({ creator_name: name }) =>
      name !== null && !!followed.data?.has(name) && (!creator || name === creator),
  };
  // These ignore the search. "Followed" counts creators, not recipes, so 0 means that nobody is
  // followed. The count for "ready" stays undefined until the suggestions are loaded, because the
  // set of ready recipes is empty before that and would give a false 0.
  const counts = {
    all: recipes?.length,
    ready: readiness.read.data && recipes?.filter(belongs.ready).length,
    saved: recipes?.filter(belongs.saved).length,
    followed: followed.data?.size,
  };
  const found = recipes?.filter((one) => belongs[show](one) && recipeMatchesSearch(one, search));

  // The creator is reset so that returning to "followed" starts with everyone. "All" is written as
  // no parameter, and `replace` keeps each click from adding a step to the browser's history.
  const choose = (chosen: Show) => {
    setCreator('');
    setParams(chosen === 'all' ? {} : { show: chosen }, { replace: true });
  };
  // Built before it is known whether the reads succeeded, when `found` may still be undefined.
  // That does no harm, as `Loaded` and `OnceKnown` decide whether it is drawn.
  const cards = found?.length ? (
    <Cards recipes={found} readiness={readiness} filter={`${show} ${creator} ${search}`} />
  ) : (
    <NoMatch show={show} count={counts[show]} />
  );

  return (
    <PageFrame>
      <PageHeader
        title="Recipes"
        summary={recipes && `${plural(recipes.length, 'recipe')} in your cookbook`}
        actions={<AddRecipeLink />}
      />
      <div className={styles.tools}>
        <SearchBox
          label="Search recipes"
          placeholder="Search by name, creator, or tag"
          value={typed}
          onChange={setTyped}
        />
        <ChoiceButtons
          label="Show"
          hideLabel
          options={shows.map((one) => ({ ...one, count: counts[one.value] }))}
          value={show}
          onChange={choose}
        />
      </div>
      {show === 'followed' && !!followed.data?.size && (
        <ChoiceButtons
          label="Creator"
          hideLabel
          options={[
            { value: '', label: 'Everyone' },
            ...[...followed.data].sort().map((name) => ({
              value: name,
              label: name,
              count: recipes?.filter((recipe) => recipe.creator_name === name).length,
            })),
          ]}
          value={creator}
          onChange={setCreator}
        />
      )}
      <Loaded
        read={read}
        loading="Loading recipes…"
        failed="Could not load your recipes. Reload to try again."
      >
        {(all) => (all.length ? <OnceKnown show={show}>{cards}</OnceKnown> : <EmptyCookbook />)}
      </Loaded>
    </PageFrame>
  );
}

/**
 * Turns one read into two lookups by recipe id: the set of what can be cooked now, and the
 * suggestion for each recipe that is cookable or nearly so. Both are empty until the read has
 * data. If an id were in both lists, the nearly cookable entry would win, being the later one in
 * the map.
 */
function useReadiness() {
  const read = useRecipeSuggestions();
  const byRecipe = useMemo(() => {
    const { cookable = [], almost_cookable: near = [] } = read.data ?? {};
    return {
      ready: new Set(cookable.map((idea) => idea.recipe_uuid)),
      suggestions: new Map([...cookable, ...near].map((idea) => [idea.recipe_uuid, idea])),
    };
  }, [read.data]);
  return { read, ...byRecipe };
}

/** Two of the filters depend on queries of their own. Until these have loaded, "none" may be wrong. */
function OnceKnown({ show, children }: { show: Show; children: ReactNode }) {
  // Both hooks run whatever the filter, since hooks can't be called conditionally; only afterwards
  // is one of them picked by `show`.
  const waits = {
    ready: {
      read: useRecipeSuggestions(),
      loading: 'Matching recipes to your stock…',
      failed: 'Could not load cooking ideas. Reload to try again.',
    },
    followed: {
      read: useFollowedCreators(),
      loading: 'Loading recipes…',
      failed: 'Could not load the creators you follow. Reload to try again.',
    },
  };
  if (show !== 'ready' && show !== 'followed') return children;
  // The type argument names the union of both reads, as `show` can still be either here. The
  // loaded value is ignored, because the children were already built from the page's own reads.
  return <Loaded<(typeof waits)[typeof show]['read']> {...waits[show]}>{() => children}</Loaded>;
}

function Cards(props: {
  recipes: Recipe[];
  readiness: ReturnType<typeof useReadiness>;
  filter: string;
}) {
  const { recipes, readiness, filter } = props;
  // `filter` changes with the filter, the creator and the search, which lets the hook tell one
  // list from the next even if their lengths are equal.
  const { shown, end } = useGrowingList(recipes.length, { of: filter, step: 12 });
  return (
    <>
      <ul className={styles.cards}>
        {recipes.slice(0, shown).map((recipe) => (
          <RecipeCard
            key={recipe.id}
            recipe={recipe}
            suggestion={readiness.suggestions.get(recipe.id)}
            ready={readiness.ready.has(recipe.id)}
          />
        ))}
      </ul>
      {end}
    </>
  );
}

/** @param count the number on the filter's button, independent of the search */
function NoMatch({ show, count }: { show: Show; count: number | undefined }) {
  // Used only for a count of exactly 0, when the filter itself is empty and no search could help.
  // With 5 ready recipes and a search that matches none of them, the general advice is shown, as
  // it is for an undefined count.
  const whyNone: Partial<Record<Show, string>> = {
    followed: 'Follow a creator from one of their recipes to see their recipes here.',
    ready:
      'Nothing can be cooked from your stock right now. Today shows what is one small shop away.',
  };
  return (
    <SectionCard label="Recipes">
      <EmptyState icon={SearchX} title="No recipes match">
        {(count === 0 && whyNone[show]) || 'Try another search or filter.'}
      </EmptyState>
    </SectionCard>
  );
}

function EmptyCookbook() {
  return (
    <SectionCard label="Recipes">
      <EmptyState icon={BookOpen} title="Your cookbook is empty" action={<AddRecipeLink />}>
        Import a recipe from a web page, paste your own notes, or write one from scratch.
      </EmptyState>
    </SectionCard>
  );
}

function AddRecipeLink() {
  return (
    <Button asChild>
      <Link to="/grocery/recipes/new">
        <Plus size={16} aria-hidden="true" />
        Add recipe
      </Link>
    </Button>
  );
}
