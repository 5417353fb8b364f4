/** The groups that contain the first `count` entries, each with its number of entries to show. */
export function firstOfGroups<Group>(
  groups: readonly Group[],
  sizeOf: (group: Group) => number,
  count: number,
): { group: Group; shown: number }[] {
  let left = count;
  return groups.flatMap((group) => {
    const shown = Math.min(left, sizeOf(group));
    left -= shown;
    return shown > 0 ? { group, shown } : [];
  });
}
