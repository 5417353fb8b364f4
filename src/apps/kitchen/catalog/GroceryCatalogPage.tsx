/*
 * Shows one of two catalogue views, chosen by the address: `tab=products` gives the products, and
 * anything else the ingredients. The chosen entry of `views` supplies the button text, the list
 * and the form together, so they can't get out of step. The header button and the list's own add
 * action open the same form.
 */
import { Plus } from 'lucide-react';
import { useSearchParams } from 'react-router';
import { useAddressDialog } from '#/ui/dialogs/useAddressDialog.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { LinkTabs } from '#/ui/page/LinkTabs.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { useIngredients, useProducts } from './client.ts';
import { IngredientFormDialog } from './IngredientFormDialog.tsx';
import { IngredientList } from './IngredientList.tsx';
import { ProductFormDialog } from './ProductFormDialog.tsx';
import { ProductList } from './ProductList.tsx';

/**
 * The entries double as the tabs, and `to` is also what marks the current one. The `tab` value in
 * the products link must stay the one that the page compares with.
 */
const views = {
  ingredients: {
    label: 'Ingredients',
    to: '/grocery/catalog',
    addLabel: 'Add ingredient',
    List: IngredientList,
    Form: IngredientFormDialog,
  },
  products: {
    label: 'Products and prices',
    to: '/grocery/catalog?tab=products',
    addLabel: 'Add product',
    List: ProductList,
    Form: ProductFormDialog,
  },
};

/** The catalogue: ingredients, and the products that they are bought as. */
export function GroceryCatalogPage() {
  const [params] = useSearchParams();
  const view = params.get('tab') === 'products' ? views.products : views.ingredients;
  // The form shows only while the value is the "1" that `add` sets.
  const dialog = useAddressDialog(['add'], { replace: true });
  const add = () => dialog.show('add', '1');
  // Both catalogues are read whichever tab is open, since the summary counts both. It is left out
  // until both have data.
  const ingredients = useIngredients().data;
  const products = useProducts().data;

  return (
    <PageFrame>
      <PageHeader
        title="Catalog"
        summary={
          ingredients &&
          products &&
          `${plural(ingredients.length, 'ingredient')} · ${plural(products.length, 'product')}`
        }
        actions={
          <Button onClick={add}>
            <Plus size={16} aria-hidden="true" />
            {view.addLabel}
          </Button>
        }
      />
      <LinkTabs label="Catalog views" tabs={Object.values(views)} current={view.to} />
      <view.List onAdd={add} />
      {dialog.shown?.value === '1' && <view.Form onClose={dialog.close} />}
    </PageFrame>
  );
}
