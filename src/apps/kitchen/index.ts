/*
 * Describes the kitchen to the app shell: its two navigation entries, their widgets, the routes
 * and the search. The screens, the widgets and the search are behind dynamic imports, so
 * registering the kitchen doesn't load their code. The names passed to the two loaders must match
 * what those modules export.
 */
import { ShoppingBasket, Utensils } from 'lucide-react';
import type { App, AppEntry, WidgetDefinition } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

const screen = lazyScreens(() => import('./screens.ts'));
/**
 * A module apart from the screens, so showing a widget doesn't require loading every page.
 */
const widget = lazyScreens(() => import('./widgets.ts'));

/**
 * "Today" needs an exact match, because its path is also the beginning of every other section's
 * path. Prepared food has pages outside the inventory path, but belongs to "Stock".
 */
const grocery: AppEntry = {
  id: 'grocery',
  label: 'Grocery',
  path: '/grocery',
  icon: ShoppingBasket,
  sections: [
    { id: 'today', label: 'Today', path: '/grocery', exact: true },
    { id: 'stock', label: 'Stock', path: '/grocery/inventory', also: ['/grocery/prepared-food'] },
    { id: 'recipes', label: 'Recipes', path: '/grocery/recipes' },
    { id: 'shopping', label: 'Shopping', path: '/grocery/shopping' },
    { id: 'catalog', label: 'Catalog', path: '/grocery/catalog' },
  ],
  // Matches the recipe editor and the cooking page, with or without a final slash:
  // "/grocery/recipes/new" and "/grocery/recipes/12/cook" do, "/grocery/recipes/12" and the list
  // itself don't.
  isFocused: (path) => /^\/grocery\/recipes\/(new|[^/]+\/(cook|edit))\/?$/.test(path),
};

const meals: AppEntry = {
  id: 'meals',
  label: 'Meals',
  path: '/meals',
  icon: Utensils,
  jumps: [{ id: 'nutrition', label: 'Nutrition', path: '/meals/nutrition' }],
};

/**
 * The "app" of a widget is the id of its entry above, and its own id starts with the same word.
 */
const groceryWidgets: WidgetDefinition[] = [
  {
    id: 'grocery/shopping-trips',
    app: 'grocery',
    name: 'Shopping trips',
    w: 4,
    h: 3,
    usualHeight: 202,
    height: false,
    actions: [],
    Content: widget('ShoppingTripsWidget'),
  },
  {
    id: 'grocery/expiring-soon',
    app: 'grocery',
    name: 'Expiring soon',
    w: 4,
    h: 4,
    usualHeight: 206,
    height: 'list',
    actions: ['Scan', 'Add food'],
    Content: widget('ExpiringSoonWidget'),
  },
  {
    id: 'grocery/ready-to-cook',
    app: 'grocery',
    name: 'Ready to cook',
    w: 4,
    h: 4,
    usualHeight: 209,
    height: false,
    actions: [],
    Content: widget('ReadyToCookWidget'),
  },
];

const mealsWidgets: WidgetDefinition[] = [
  {
    id: 'meals/meals-and-macros',
    app: 'meals',
    name: 'Meals and macros',
    w: 6,
    h: 4,
    usualHeight: 265,
    height: 'chart',
    actions: ['Log a meal'],
    Content: widget('MealsAndMacrosWidget'),
  },
];

/**
 * The order of the routes doesn't decide between "recipes/new" and "recipes/:recipeId", since
 * React Router ranks a fixed segment above a parameter. The editors serve two routes each, and get
 * no id from the one for a new record.
 */
export const kitchen: App = {
  entries: [grocery, meals],
  // Loading the screens also runs the modules they import, among them client.ts, which sets up the
  // "grocery/change" sender at its top level. A sender that no screen imports would not be loaded
  // by this.
  senders: () => import('./screens.ts'),
  routes: [
    { path: 'grocery', Component: screen('GroceryTodayPage') },
    { path: 'grocery/inventory', Component: screen('StockPage') },
    { path: 'grocery/inventory/scan', Component: screen('ScanGroceriesPage') },
    { path: 'grocery/prepared-food/:preparedFoodId', Component: screen('PreparedFoodPage') },
    { path: 'grocery/recipes', Component: screen('RecipesPage') },
    { path: 'grocery/recipes/new', Component: screen('RecipeEditorPage') },
    { path: 'grocery/recipes/:recipeId', Component: screen('RecipePage') },
    { path: 'grocery/recipes/:recipeId/edit', Component: screen('RecipeEditorPage') },
    { path: 'grocery/recipes/:recipeId/cook', Component: screen('CookRecipePage') },
    { path: 'grocery/shopping', Component: screen('GroceryShoppingPage') },
    { path: 'grocery/shopping/:tripId', Component: screen('ShoppingTripPage') },
    { path: 'grocery/catalog', Component: screen('GroceryCatalogPage') },
    { path: 'meals', Component: screen('MealsPage') },
    { path: 'meals/nutrition', Component: screen('NutritionPage') },
    { path: 'meals/quick/new', Component: screen('QuickMealEditorPage') },
    { path: 'meals/quick/:quickMealId/edit', Component: screen('QuickMealEditorPage') },
  ],
  widgets: [...groceryWidgets, ...mealsWidgets],
  // Its module is fetched when the search is first asked for.
  search: async () => (await import('./search.tsx')).kitchenSearch,
};
