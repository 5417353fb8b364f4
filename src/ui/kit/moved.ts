/** The list with one item at another of its places; unchanged for a place that it does not have. */
export function moved<Item>(items: readonly Item[], from: number, to: number): Item[] {
  const list = [...items];
  if (from in items && to in items) list.splice(to, 0, ...list.splice(from, 1));
  return list;
}
