/**
 * Shows the browser's message at the first date that is only half typed, and returns whether there is
 * one. Such an input has no value of its own: the previous date, or none, would be sent instead.
 */
export function reportHalfADay(form: Element): boolean {
  const halfADay = [...form.querySelectorAll('input')].find(({ type, validity }) =>
    type === 'date' ? !validity.valid : type === 'datetime-local' && validity.badInput,
  );
  halfADay?.reportValidity();
  return halfADay !== undefined;
}
