/**
 * Says at the first day that is only half typed that it is, and whether there is one. Its box gives no
 * value: in its place the day before it, or none, would be sent.
 */
export function reportHalfADay(form: Element): boolean {
  const halfADay = [...form.querySelectorAll('input')].find(({ type, validity }) =>
    type === 'date' ? !validity.valid : type === 'datetime-local' && validity.badInput,
  );
  halfADay?.reportValidity();
  return halfADay !== undefined;
}
