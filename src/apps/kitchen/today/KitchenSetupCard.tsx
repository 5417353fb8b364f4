/*
 * Draws a card with three steps for filling an empty kitchen: ingredients, stock and recipes. The
 * steps are fixed data mapped to an ordered list, and the card doesn't track which are done.
 * `GroceryTodayPage` shows it only once stock batches, recipes and trips have all been read and
 * are all empty.
 */
import { Link } from 'react-router';
import { Text } from '#/ui/kit/Text.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import rows from '#/ui/page/sectionList.module.css';
import styles from './today.module.css';

/**
 * The numbers are part of the titles and the card's text says "Three steps", so adding, removing
 * or moving a step means changing those by hand. Each `path` is also the React key, so it has to
 * be unique.
 */
const kitchenSetupSteps = [
  {
    title: '1. List the ingredients you use',
    text: 'The catalog holds ingredients, their nutrition, and the products and prices you buy.',
    path: '/grocery/catalog',
    link: 'Open catalog',
  },
  {
    title: '2. Record what you have',
    text: 'Add food by hand, or scan a receipt or barcode. Dates tell you what to use first.',
    path: '/grocery/inventory?add=1',
    link: 'Add food',
  },
  {
    title: '3. Save recipes you cook',
    text: 'Import a recipe page or paste your notes. Ostrel then shows what you can cook now.',
    path: '/grocery/recipes/new',
    link: 'Add a recipe',
  },
];

export function KitchenSetupCard() {
  return (
    <SectionCard title="Set up your kitchen" label="Set up your kitchen">
      <Text size="sm" color="subtle">
        Three steps, in any order. Everything you add is saved to your account.
      </Text>
      <ol className={styles.steps}>
        {kitchenSetupSteps.map(({ title, text, path, link }) => (
          <li key={path}>
            <Text weight="medium">{title}</Text>
            <Text size="sm" color="subtle">
              {text}
            </Text>
            <Link to={path} className={rows.sectionAction}>
              {link}
            </Link>
          </li>
        ))}
      </ol>
    </SectionCard>
  );
}
