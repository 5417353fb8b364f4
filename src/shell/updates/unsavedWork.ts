import type { PlatformInfo } from '#/platform/platform.ts';

const halfAnHour = 1_800_000;

interface ComingBack {
  shell: PlatformInfo['shell'];
  hiddenMs: number;
  /** Whether a newer interface can be applied and no other update is in progress. */
  ready: boolean;
  dialogOpen: boolean;
  hasText: boolean;
  losesWork: boolean;
}

/** Whether the phone may restart the interface automatically, because nobody notices and nothing is lost. */
export function shouldAutoApplyUpdate(page: ComingBack): boolean {
  const { shell, hiddenMs, ready, dialogOpen, hasText, losesWork } = page;
  const wasAway = shell === 'android' && hiddenMs >= halfAnHour;
  return wasAway && ready && !dialogOpen && !hasText && !losesWork;
}

/** Whether any field contains text, whether typed or filled in by the page. */
export function pageHasTypedText(page: Document): boolean {
  return filledFields(page).length > 0;
}

const typedIn = new WeakSet<EventTarget>();

/** Remembers the fields that the user types in, as a form that only shows saved data has nothing to lose. */
export function followTyping(page: Document): () => void {
  const remember = ({ target }: Event) => target && typedIn.add(target);
  page.addEventListener('input', remember, true);
  return () => page.removeEventListener('input', remember, true);
}

/** Whether a field still contains text that the user typed on this page. */
export function userHasTyped(page: Document): boolean {
  return filledFields(page).some((field) => typedIn.has(field));
}

const textFields = ['text', 'search', 'email', 'url', 'tel', 'password', 'number']
  .map((type) => `input[type="${type}"]`)
  .concat('input:not([type])', 'textarea')
  .join();

function filledFields(page: Document): Element[] {
  const fields = page.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(textFields);
  const editors = page.querySelectorAll('[contenteditable]:not([contenteditable="false"])');
  return [
    ...[...fields].filter((field) => field.value !== ''),
    ...[...editors].filter((editor) => editor.textContent?.trim()),
  ];
}

export function pageHasDialog(page: Document): boolean {
  return page.querySelector('[role="dialog"], [role="alertdialog"], [aria-modal="true"]') !== null;
}
