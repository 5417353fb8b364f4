export { ShoppingPage } from './list/ShoppingPage.tsx';
export { ShoppingMonthCard } from './month/ShoppingMonthCard.tsx';
export { ShoppingMonthPage } from './month/ShoppingMonthPage.tsx';
export { ShoppingProfileSection } from './preferences/ShoppingProfileSection.tsx';
export { ShoppingThingBlock } from './thing/ShoppingThingBlock.tsx';
export { ShoppingThingPage } from './thing/ShoppingThingPage.tsx';
