/** A number is typed anew, not corrected: the press that enters its field selects it. */
export function selectEnteredNumbers(): void {
  let entered: EventTarget | null = null;
  addEventListener('focusin', ({ target }) => {
    entered = target;
  });
  // What was typed since is corrected.
  addEventListener('input', () => {
    entered = null;
  });
  // A dialog has selected its first number: Chrome lets go of that, but only after the click.
  addEventListener('mousedown', ({ target, button }) => {
    if (target === entered && isNumber(target) && button === 0) target.setSelectionRange(0, 0);
  });
  // Not at the focus: Safari puts the text cursor where it was pressed only after that.
  addEventListener('click', ({ target }) => {
    if (target !== entered || !isNumber(target)) return;
    entered = null;
    if (target.selectionStart === target.selectionEnd) target.select();
  });
}

const isNumber = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && /^(numeric|decimal)$/.test(target.inputMode);
