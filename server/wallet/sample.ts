/*
 * Fills a user's wallet with accounts, goals, categories and transactions by calling the same
 * Wallet methods as the routes, so the checks on accounts, currencies and categories apply here
 * too. The order matters: accounts come before the categories and transactions that refer to their
 * ids. Nothing is random, so the amounts are the same on each run and only the dates move.
 */
import type { Sample } from '../family.ts';
import { sampleDays } from '../sampling.ts';
import type { Entry } from './bodies.ts';
import { Wallet } from './wallet.ts';

/** Ten weeks of realistic transactions, ending today. */
export const writeSampleWallet: Sample = (services, userId) => {
  const mine = new Wallet(services.store, userId);
  const { at } = sampleDays(services);
  const everyday = mine.addAccount({
    name: 'Everyday',
    currency: 'EUR',
    icon: 'icon:landmark',
    color: 5,
    account_type: 'bank',
  }).id;
  const cash = mine.addAccount({
    name: 'Cash',
    currency: 'EUR',
    icon: null,
    color: 2,
    account_type: 'cash',
  }).id;
  const travel = mine.addAccount({
    name: 'Travel card',
    currency: 'GBP',
    icon: 'icon:plane',
    color: 6,
    account_type: 'credit',
  }).id;
  // Transfers need the id of the savings account that addGoal opens, not the id of the goal.
  const trip = mine.addGoal({
    name: 'Two weeks in Lisbon',
    currency: 'EUR',
    icon: 'icon:sun',
    color: 1,
    amount: '1800.00',
  }).account_id;
  const bicycle = mine.addGoal({
    name: 'New bicycle',
    currency: 'EUR',
    icon: 'icon:bike',
    color: 3,
    amount: '450.00',
  }).account_id;
  const category = (name: string, icon: string, color: number) =>
    mine.addCategory({ account_id: everyday, name, icon, color }).id;
  const home = category('Home', 'icon:house', 5);
  const food = category('Groceries', 'icon:shopping-basket', 3);
  const out = category('Eating out', 'icon:utensils', 1);
  const transport = category('Getting around', 'icon:bike', 4);
  const fun = category('Fun', 'icon:music', 6);

  // rest comes last so that it can replace the everyday account. Entries need not be added in
  // order of date, as Wallet sorts them when it lists them.
  const add = (
    days: number,
    kind: Entry['kind'],
    amount: string,
    description: string,
    rest: Partial<Entry> = {},
  ) =>
    mine.addTransaction({
      account_id: everyday,
      kind,
      amount,
      description,
      timestamp: at(days, '12:00'),
      ...rest,
    });

  // The number is the age of the salary in days, and the other entries follow within four days: 69
  // leads to rent at 68 and electricity at 65. After three rounds the bicycle has 450.00 and is
  // completed, while the trip has 540.00 of 1800.00 and is still active.
  for (const [days, salary] of [
    [69, '2840.00'],
    [39, '2840.00'],
    [8, '2915.50'],
  ] as const) {
    add(days, 'income', salary, 'Salary');
    add(days - 1, 'expense', '890.00', 'Rent', { category_id: home });
    add(days - 2, 'transfer', '180.00', 'To Two weeks in Lisbon', { destination_id: trip });
    add(days - 2, 'transfer', '150.00', 'To New bicycle', { destination_id: bicycle });
    add(days - 3, 'transfer', '100.00', 'Cash machine', { destination_id: cash });
    add(days - 3, 'expense', '49.00', 'Monthly tram ticket', { category_id: transport });
    add(days - 4, 'expense', '38.20', 'Electricity', { category_id: home });
  }
  const shops = ['Market hall', 'Corner shop', 'Weekly shop', 'Bakery'];
  // Runs every third day from 68 down to 2. Day 65 costs 12 + 455 % 41 + 0.35 = 16.35 at 'Corner
  // shop', since 65 % 4 is 1.
  for (let days = 68; days >= 0; days -= 3) {
    const amount = (12 + ((days * 7) % 41) + 0.35).toFixed(2);
    add(days, 'expense', amount, shops[days % shops.length] ?? 'Shop', { category_id: food });
  }
  for (const [days, amount, description, category_id] of [
    [58, '24.00', 'Concert at the harbour', fun],
    [51, '31.40', 'Dinner with Noor', out],
    [44, '17.90', 'Paperbacks', fun],
    [33, '62.00', 'Winter tyres for the bike', transport],
    [26, '28.60', 'Pizza for four', out],
    [19, '12.50', 'Cinema', fun],
    [12, '44.80', 'Birthday present for Sam', fun],
    [5, '19.20', 'Lunch by the canal', out],
    [1, '9.60', 'Coffee and cake', out],
  ] as const) {
    add(days, 'expense', amount, description, { category_id });
  }
  add(24, 'income', '120.00', 'Sold the old desk', { account_id: cash });
  add(22, 'expense', '6.50', 'Flowers', { account_id: cash });
  add(4, 'expense', '8.00', 'Flea market', { account_id: cash });
  // The travel card is in GBP, and Wallet refuses transfers between currencies, so its money
  // arrives as income. It ends with 300.00 - 74.30 - 41.75 = 183.95.
  add(40, 'income', '300.00', 'Topped up', { account_id: travel });
  add(30, 'expense', '74.30', 'Train to Edinburgh', { account_id: travel });
  add(29, 'expense', '41.75', 'Dinner on the Royal Mile', { account_id: travel });
};
