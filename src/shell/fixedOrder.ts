/** Sorts by a list of names. Anything not in the list comes last. */
export function inFixedOrder<Thing>(
  things: readonly Thing[],
  order: readonly string[],
  nameOf: (thing: Thing) => string,
): Thing[] {
  const placeOf = (thing: Thing) => {
    const place = order.indexOf(nameOf(thing));
    return place < 0 ? order.length : place;
  };
  return things.toSorted((one, other) => placeOf(one) - placeOf(other));
}
