export interface AddressedDialog<Name extends string> {
  name: Name;
  value: string;
}

/** The first of the parameters that has a value. Small enough for an app's `index.ts`. */
export function dialogInAddress<Name extends string>(
  search: string,
  names: readonly Name[],
): AddressedDialog<Name> | null {
  const params = new URLSearchParams(search);
  for (const name of names) {
    const value = params.get(name);
    if (value) return { name, value };
  }
  return null;
}
