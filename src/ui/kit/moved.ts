/** The list with one item moved to another index; unchanged if either index doesn't exist. */
export function moved<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const list = [...items];
  if (from in items && to in items) list.splice(to, 0, ...list.splice(from, 1));
  return list;
}
