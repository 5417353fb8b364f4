/*
 * Picks an icon for an ingredient in three steps: a keyword in the name, then the category, then a
 * general salad icon. The keyword table is built once when the module loads, with one regular
 * expression per entry, and is searched from top to bottom. Its order is therefore part of the
 * behaviour: cream cheese gets the cheese icon because that entry stands before dairy. Names are
 * brought to lower case without accents before the search, and new keywords must be written in
 * that form too.
 */
import {
  Apple,
  Banana,
  Bean,
  Beef,
  Candy,
  Carrot,
  Cherry,
  Citrus,
  Coffee,
  Droplet,
  Droplets,
  Drumstick,
  Egg,
  Fish,
  Flower2,
  Grape,
  Leaf,
  LeafyGreen,
  type LucideIcon,
  Milk,
  Nut,
  Salad,
  Snowflake,
  Wheat,
} from 'lucide-react';
import { Butter, Cheese, Chocolate, Onion, Seasoning, Tomato } from './drawings.ts';

export interface IngredientIconEntry {
  /**
   * Names the icon found. Several routes can give the same key: the category `seafood` and the
   * keyword salmon both lead to `fish`.
   */
  key: string;
  icon: LucideIcon;
}

/** The icon for an ingredient, found by a word in its name or else by its category. */
export function findIngredientIcon(name: string, category?: string): IngredientIconEntry {
  // NFD splits an accented letter into the letter and its mark, and the replace drops the marks.
  // So Αλεύρι becomes αλευρι, which the grains entry contains, and crème becomes creme. Without
  // the split, ύ would be one character that `\p{M}` does not match.
  const plainName = name.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
  return (
    ingredientIconKeywords.find(({ match }) => match.test(plainName)) ??
    categoryIcons.get(category) ?? { key: 'ingredient', icon: Salad }
  );
}

/** `\b` only works for Latin letters, so this matches words without adjacent letters of any script. */
function makeIconKeywordEntry(key: string, icon: LucideIcon, english: string, greek: string) {
  // The group holds both languages together so that the two lookarounds apply to every
  // alternative. Eggplant does not match `egg`, since a letter follows, and goes on to the greens
  // entry. The words are inserted as regular expression source, so a special character in one
  // would need escaping. There is no `g` flag, because `test` would then remember its position
  // between calls.
  return { key, icon, match: new RegExp(`(?<!\\p{L})(?:${english}|${greek})(?!\\p{L})`, 'u') };
}

/** The first match wins: peanut butter gets the nuts icon. The Greek words are without accents. */
const ingredientIconKeywords = [
  makeIconKeywordEntry(
    'nuts',
    Nut,
    'peanut butter|almond butter|nut|nuts|almond|almonds|walnut|walnuts|peanut|peanuts',
    'καρυδια|αμυγδαλα|φυστικια',
  ),
  makeIconKeywordEntry('butter', Butter, 'butter', 'βουτυρο'),
  makeIconKeywordEntry(
    'chocolate',
    Chocolate,
    'chocolate|cocoa|cacao|couverture',
    'σοκολατα|κουβερτουρα|κακαο',
  ),
  makeIconKeywordEntry('vanilla', Flower2, 'vanilla', 'βανιλια'),
  makeIconKeywordEntry('eggs', Egg, 'egg|eggs', 'αυγα|αυγο|αβγα|αβγο'),
  makeIconKeywordEntry('cheese', Cheese, 'cheese|feta|parmesan|mozzarella', 'τυρι|φετα|παρμεζανα'),
  makeIconKeywordEntry('dairy', Milk, 'milk|cream|yogurt|yoghurt', 'γαλα|κρεμα|γιαουρτι'),
  makeIconKeywordEntry('tomato', Tomato, 'tomato|tomatoes', 'ντοματα|ντοματες|τοματα|τοματες'),
  makeIconKeywordEntry('carrot', Carrot, 'carrot|carrots', 'καροτα|καροτο'),
  makeIconKeywordEntry(
    'onion',
    Onion,
    'onion|onions|shallot|shallots|garlic',
    'κρεμμυδι|κρεμμυδια|σκορδο',
  ),
  makeIconKeywordEntry(
    'legumes',
    Bean,
    'lentil|lentils|bean|beans|chickpea|chickpeas',
    'φακες|φασολια|ρεβιθια',
  ),
  makeIconKeywordEntry(
    'greens',
    LeafyGreen,
    'spinach|lettuce|cabbage|broccoli|celery|kale|eggplant|aubergine',
    'σπανακι|μαρουλι|λαχανο|σελινο|μελιτζανα',
  ),
  makeIconKeywordEntry(
    'herbs',
    Leaf,
    'bay leaves|bay leaf|parsley|basil|oregano|mint|thyme|rosemary|dill',
    'μαιντανος|βασιλικος|ριγανη|δυοσμος|ανηθος|δαφνη',
  ),
  makeIconKeywordEntry('oil', Droplets, 'oil', 'ελαιολαδο|λαδι'),
  makeIconKeywordEntry(
    'grains',
    Wheat,
    'flour|rice|pasta|bread|oat|oats|wheat',
    'αλευρι|ρυζι|ζυμαρικα|ψωμι|βρωμη',
  ),
  makeIconKeywordEntry('sugar', Candy, 'sugar|honey|syrup', 'ζαχαρη|μελι|σιροπι'),
  makeIconKeywordEntry(
    'seasoning',
    Seasoning,
    'salt|pepper|cumin|paprika|cinnamon|baking powder|soda',
    'αλατι|πιπερι|κυμινο|παπρικα|κανελα|σοδα',
  ),
  makeIconKeywordEntry('poultry', Drumstick, 'chicken|turkey', 'κοτοπουλο|γαλοπουλα'),
  makeIconKeywordEntry(
    'meat',
    Beef,
    'beef|pork|lamb|bacon|mince',
    'μοσχαρι|χοιρινο|αρνι|μπεικον|κιμας',
  ),
  makeIconKeywordEntry(
    'fish',
    Fish,
    'fish|salmon|tuna|cod|shrimp|prawn|prawns',
    'ψαρι|σολομος|τονος|γαριδες',
  ),
  makeIconKeywordEntry(
    'citrus',
    Citrus,
    'lemon|lemons|lime|limes|orange|oranges',
    'λεμονι|λεμονια|πορτοκαλι|πορτοκαλια',
  ),
  makeIconKeywordEntry('banana', Banana, 'banana|bananas', 'μπανανα|μπανανες'),
  makeIconKeywordEntry('grapes', Grape, 'grape|grapes', 'σταφυλια'),
  makeIconKeywordEntry(
    'berries',
    Cherry,
    'cherry|cherries|berry|berries|strawberry|strawberries',
    'κερασια|φραουλες',
  ),
  makeIconKeywordEntry('apple', Apple, 'apple|apples', 'μηλο|μηλα'),
  makeIconKeywordEntry('coffee', Coffee, 'coffee|tea', 'καφες|τσαι'),
  makeIconKeywordEntry('water', Droplet, 'water', 'νερο'),
];

/**
 * Used when no keyword matched. The key type includes undefined so that a missing category can be
 * looked up directly; it has no entry, so the search falls through to the general icon, as it does
 * for an unknown category.
 */
const categoryIcons = new Map<string | undefined, IngredientIconEntry>([
  ['dairy', { key: 'dairy', icon: Milk }],
  ['meat', { key: 'meat', icon: Beef }],
  ['poultry', { key: 'poultry', icon: Drumstick }],
  ['seafood', { key: 'fish', icon: Fish }],
  ['produce_vegetable', { key: 'vegetables', icon: LeafyGreen }],
  ['produce_fruit', { key: 'fruit', icon: Apple }],
  ['grain', { key: 'grains', icon: Wheat }],
  ['legume', { key: 'legumes', icon: Bean }],
  ['nut', { key: 'nuts', icon: Nut }],
  ['spice', { key: 'seasoning', icon: Seasoning }],
  ['herb', { key: 'herbs', icon: Leaf }],
  ['oil', { key: 'oil', icon: Droplets }],
  ['sweetener', { key: 'sugar', icon: Candy }],
  ['beverage', { key: 'coffee', icon: Coffee }],
  ['baking', { key: 'grains', icon: Wheat }],
  ['frozen', { key: 'frozen', icon: Snowflake }],
]);
