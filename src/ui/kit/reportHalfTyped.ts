/**
 * Shows the browser's message at the first date or time that is only half typed, and returns whether there
 * is one. Such an input has no value of its own: the previous one, or none, would be sent instead.
 */
export function reportHalfTyped(form: Element): boolean {
  const halfTyped = [...form.querySelectorAll('input')].find(({ type, validity }) =>
    type === 'date' ? !validity.valid : validity.badInput,
  );
  halfTyped?.reportValidity();
  return halfTyped !== undefined;
}
