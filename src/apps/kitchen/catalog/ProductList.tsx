/*
 * Loads the products, sorts them by name, filters them by the search text and renders as many rows
 * as the growing list allows. Ingredient names are looked up separately, since a product holds
 * only an id, and they serve both the search and the rows. Every row keeps track of its own open
 * dialog, so opening one leaves the list's state alone. An empty catalogue gets an invitation to
 * add a product instead of a search box.
 */
import { Package, Pencil, SearchX, Tag, Trash2 } from 'lucide-react';
import { memo, useDeferredValue, useMemo, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { ConfirmDialog } from '#/ui/dialogs/ConfirmDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { MenuItem } from '#/ui/kit/Menu.tsx';
import { MoreMenu } from '#/ui/kit/MoreMenu.tsx';
import { SearchBox } from '#/ui/kit/SearchBox.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { formatGroceryAmount } from '../amounts.ts';
import { containsSearch, sortedByName } from '../records.ts';
import { useIngredientNames } from '../useIngredientNames.ts';
import styles from './catalog.module.css';
import { useDeleteProduct, useProductsAsLeft } from './client.ts';
import { ProductFormDialog } from './ProductFormDialog.tsx';
import { ProductPricesDialog } from './ProductPricesDialog.tsx';
import type { Product } from './records.ts';

/**
 * `onAdd` is used only by the button of the empty state; the caller owns the dialog for adding.
 */
export function ProductList({ onAdd }: { onAdd: () => void }) {
  return (
    <Loaded
      read={useProductsAsLeft()}
      loading="Loading products…"
      failed="Could not load products. Reload to try again."
    >
      {(products) =>
        products.length ? (
          <FoundProducts products={products} />
        ) : (
          <SectionCard label="Products">
            <EmptyState
              icon={Package}
              title="No products yet"
              action={<Button onClick={onAdd}>Add product</Button>}
            >
              Products are what you buy: a brand and pack of an ingredient, with its barcode and
              prices at each store.
            </EmptyState>
          </SectionCard>
        )
      }
    </Loaded>
  );
}

/**
 * Mounted only while there is at least one product, so the search text is lost when the last one
 * disappears.
 */
function FoundProducts({ products }: { products: Product[] }) {
  const [typed, setTyped] = useState('');
  // The box shows each key press at once, while filtering follows in a render that React may
  // interrupt. A long list therefore doesn't hold up typing.
  const search = useDeferredValue(typed);
  const names = useIngredientNames(products);
  // Key presses leave `products` unchanged, so they repeat the filter below but not the sort.
  const sorted = useMemo(() => sortedByName(products), [products]);
  // All fields are joined into one text for the search. Missing ones are dropped first: name
  // 'Fresh eggs', no brand, barcode '123' and ingredient 'Egg' give 'Fresh eggs 123 Egg'. A
  // product whose ingredient name is unknown can still be found by its other fields.
  const found = sorted.filter(({ name, brand, barcode, ingredient_id }) =>
    containsSearch(
      [name, brand, barcode, names.get(ingredient_id)?.name].filter(Boolean).join(' '),
      search,
    ),
  );
  // `shown` limits how many of the matches are rendered, and `end` must come after the list.
  const { shown, end } = useGrowingList(found.length, { of: search });

  return (
    <>
      <SearchBox
        label="Search products"
        placeholder="Search by name, brand, barcode or ingredient"
        value={typed}
        onChange={setTyped}
      />
      <SectionCard label="Products" flush>
        {!found.length && <EmptyState icon={SearchX} title="No products match" />}
        <ul>
          {found.slice(0, shown).map((product) => (
            <ProductRow
              key={product.id}
              product={product}
              ingredientName={names.get(product.ingredient_id)?.name}
            />
          ))}
        </ul>
        {end}
      </SectionCard>
    </>
  );
}

interface ProductRowProps {
  product: Product;
  /**
   * Passed as text and not as the map of names, so that `memo` compares it by value and a new map
   * alone doesn't render the row again.
   */
  ingredientName: string | undefined;
}

/**
 * Typing in the search box renders the parent again, but rows whose product and ingredient name
 * are the same are skipped.
 */
const ProductRow = memo(function ProductRow({ product, ingredientName }: ProductRowProps) {
  const { name, brand, barcode } = product;
  const pack = formatGroceryAmount(product.default_quantity);
  // One value for three dialogs means that at most one is open per row. Each is mounted only while
  // open, so the edit form starts from the current product every time it opens.
  const [dialog, setDialog] = useState<'edit' | 'prices' | 'delete'>();
  const close = () => setDialog(undefined);
  // A product that isn't saved yet is shown but inert: its buttons can't be clicked or focused
  // until it has its lasting id, which the dialogs' requests need in their paths.
  return (
    <li className={rows.sectionRow} inert={isUnsaved(product.id)}>
      <div className={rows.sectionRowMain}>
        <span className={rows.sectionRowTitle}>{name}</span>
        <PartsLine parts={[ingredientName, brand, pack, barcode && `Barcode ${barcode}`]} />
      </div>
      <div className={rows.sectionRowEnd}>
        <Button
          variant="ghost"
          size="sm"
          className={styles.shortcut}
          aria-label={`Track prices for ${name}`}
          onClick={() => setDialog('prices')}
        >
          Prices
        </Button>
        <MoreMenu label={`More for ${name}`}>
          <MenuItem icon={<Pencil size={16} />} onSelect={() => setDialog('edit')}>
            Edit
          </MenuItem>
          <MenuItem icon={<Tag size={16} />} onSelect={() => setDialog('prices')}>
            Prices
          </MenuItem>
          <MenuItem danger icon={<Trash2 size={16} />} onSelect={() => setDialog('delete')}>
            Delete
          </MenuItem>
        </MoreMenu>
      </div>
      {dialog === 'edit' && (
        <ProductFormDialog product={product} ingredientName={ingredientName} onClose={close} />
      )}
      {dialog === 'prices' && <ProductPricesDialog product={product} onClose={close} />}
      {dialog === 'delete' && <DeleteProductDialog product={product} onClose={close} />}
    </li>
  );
});

/**
 * The dialog closes through the callback given to `mutate`. After a failure the warning about
 * barcode and prices disappears, which leaves only the failure text.
 */
function DeleteProductDialog({ product, onClose }: { product: Product; onClose: () => void }) {
  const deleting = useDeleteProduct(product.id);
  return (
    <ConfirmDialog
      title={`Delete ${product.name}?`}
      cancelLabel="Keep it"
      saving={deleting}
      failureText="It could not be deleted."
      onConfirm={() => deleting.mutate(undefined, onClose)}
      onClose={onClose}
    >
      {!deleting.error && 'Its barcode and price history are removed too.'}
    </ConfirmDialog>
  );
}
