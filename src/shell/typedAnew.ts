import { typedAnew } from '#/ui/kit/firstText.ts';

/** A number or a given name is typed anew, not corrected: the press that enters its field selects it. */
export function selectWhatIsTypedAnew(): void {
  let entered: EventTarget | null = null;
  addEventListener('focusin', ({ target }) => {
    entered = target;
  });
  // What was typed since is corrected.
  addEventListener('input', () => {
    entered = null;
  });
  // It may be selected already: Chrome lets go of that, but only after the click.
  addEventListener('mousedown', ({ target, button }) => {
    if (target === entered && isTypedAnew(target) && button === 0) target.setSelectionRange(0, 0);
  });
  // Not at the focus: Safari puts the text cursor where it was pressed only after that.
  addEventListener('click', ({ target }) => {
    if (target !== entered || !isTypedAnew(target)) return;
    entered = null;
    if (target.selectionStart === target.selectionEnd) target.select();
  });
}

const isTypedAnew = (
  target: EventTarget | null,
): target is HTMLInputElement | HTMLTextAreaElement =>
  target instanceof Element && target.matches(typedAnew);
