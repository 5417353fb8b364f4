import { ShoppingBasket, Utensils } from 'lucide-react';
import type { App, AppEntry, WidgetDefinition } from '#/ui/app/app.ts';
import { lazyScreens } from '#/ui/page/lazyScreen.tsx';

const screen = lazyScreens(() => import('./screens.ts'));
const widget = lazyScreens(() => import('./widgets.ts'));

const grocery: AppEntry = {
  id: 'grocery',
  label: 'Grocery',
  path: '/grocery',
  icon: ShoppingBasket,
  sections: [
    { id: 'shopping', label: 'Shopping', path: '/grocery/shopping' },
    { id: 'catalog', label: 'Catalog', path: '/grocery/catalog' },
  ],
};

const meals: AppEntry = {
  id: 'meals',
  label: 'Meals',
  path: '/meals',
  icon: Utensils,
  jumps: [{ id: 'nutrition', label: 'Nutrition', path: '/meals/nutrition' }],
};

const mealsWidgets: WidgetDefinition[] = [
  {
    id: 'meals/meals-and-macros',
    app: 'meals',
    name: 'Meals and macros',
    w: 6,
    h: 4,
    height: 'chart',
    actions: ['Log a meal'],
    Content: widget('MealsAndMacrosWidget'),
  },
];

export const kitchen: App = {
  entries: [grocery, meals],
  routes: [
    { path: 'grocery', Component: screen('GroceryShoppingPage') },
    { path: 'grocery/shopping', Component: screen('GroceryShoppingPage') },
    { path: 'grocery/shopping/:tripId', Component: screen('ShoppingTripPage') },
    { path: 'grocery/catalog', Component: screen('GroceryCatalogPage') },
    { path: 'meals', Component: screen('MealsPage') },
    { path: 'meals/nutrition', Component: screen('NutritionPage') },
    { path: 'meals/quick/new', Component: screen('QuickMealEditorPage') },
    { path: 'meals/quick/:quickMealId/edit', Component: screen('QuickMealEditorPage') },
  ],
  widgets: mealsWidgets,
};
