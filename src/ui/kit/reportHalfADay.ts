/**
 * Shows the browser's message at the first date or time that is only half typed, and returns whether there
 * is one. Such an input has no value of its own: the previous one, or none, would be sent instead.
 */
export function reportHalfADay(form: Element): boolean {
  const halfADay = [...form.querySelectorAll('input')].find(({ type, validity }) =>
    type === 'date' ? !validity.valid : validity.badInput,
  );
  halfADay?.reportValidity();
  return halfADay !== undefined;
}
