const textFields = 'textarea, input:not([type=radio], [type=checkbox])';
const numbers = '[inputmode=numeric], [inputmode=decimal]';
const stops =
  'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, summary, [tabindex="0"]';

/**
 * Focuses the first control in what has just opened, if text is typed there: it would be lost otherwise. A
 * field further down that has taken the focus keeps it. Returns whether there is such a field.
 */
export function focusFirstText(opened: readonly Element[]): boolean {
  const all = opened.flatMap((part) => [...part.querySelectorAll<HTMLInputElement>(stops)]);
  const first =
    all.find((stop) => stop === document.activeElement && stop.matches(textFields)) ??
    all.find((stop) => stop.checkVisibility({ visibilityProperty: true }));
  if (!first?.matches(textFields)) return false;
  first.focus({ preventScroll: true });
  // It is typed anew, as after Tab: its cursor would stand behind the present number.
  if (first.matches(numbers)) first.select();
  return true;
}
