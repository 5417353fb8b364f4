export { GroceryCatalogPage } from './catalog/GroceryCatalogPage.tsx';
export { MealsPage } from './meals/MealsPage.tsx';
export { NutritionPage } from './meals/NutritionPage.tsx';
export { QuickMealEditorPage } from './meals/QuickMealEditorPage.tsx';
export { GroceryShoppingPage } from './shopping/GroceryShoppingPage.tsx';
export { ShoppingTripPage } from './shopping/ShoppingTripPage.tsx';
