const textFields = 'textarea, input:not([type=radio], [type=checkbox])';
/** Where typing replaces the present text: a number, or a name that the user hasn't given. */
export const typedAnew = '[inputmode=numeric], [inputmode=decimal], [data-typed-anew=true]';
const stops =
  'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, summary, [tabindex="0"]';

/**
 * Focuses the first control in what has just opened, if text is typed there: it would be lost otherwise. A
 * field further down that has taken the focus keeps it. Returns whether there is such a field.
 */
export function focusFirstText(opened: readonly Element[]): boolean {
  const all = opened.flatMap((part) => [part, ...part.querySelectorAll(stops)]);
  const first =
    all.find((stop) => stop === document.activeElement && stop.matches(textFields)) ??
    all.find((stop) => stop.matches(stops) && stop.checkVisibility({ visibilityProperty: true }));
  if (!first?.matches(textFields)) return false;
  const field = first as HTMLInputElement | HTMLTextAreaElement;
  field.focus({ preventScroll: true });
  // As after Tab: its cursor would stand behind the present number, or behind what was searched for.
  if (field.matches(`${typedAnew}, [type=search]`)) field.select();
  // What was begun earlier is written on.
  if (field instanceof HTMLTextAreaElement && !field.selectionEnd)
    field.setSelectionRange(field.textLength, field.textLength);
  return true;
}

const fields = 'textarea:read-write, input:read-write';
export const isField = (element: Element): boolean => element.matches(fields);

/** Where the next entry is typed. */
export const firstFieldIn = (form: Element): HTMLElement | null =>
  form.querySelector<HTMLElement>(fields);
