/** A number is typed anew, not corrected: the press that enters its field selects it. */
export function selectEnteredNumbers(): void {
  let entered: EventTarget | null = null;
  addEventListener('focusin', ({ target }) => {
    entered = target;
  });
  // Not at the focus: Safari puts the text cursor where it was pressed only after that.
  addEventListener('click', ({ target }) => {
    if (target !== entered || !(target instanceof HTMLInputElement)) return;
    entered = null;
    const hasSelected = target.selectionStart !== target.selectionEnd;
    if (!hasSelected && /^(numeric|decimal)$/.test(target.inputMode)) target.select();
  });
}
