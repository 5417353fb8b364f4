import type { PlatformInfo } from '#/platform/platform.ts';

const halfAnHour = 1_800_000;

export interface ComingBack {
  shell: PlatformInfo['shell'];
  hiddenMs: number;
  /** A newer interface can be applied, and nothing else is going on. */
  ready: boolean;
  dialogOpen: boolean;
  losesWork: boolean;
}

/** Whether the phone may restart the interface by itself: nobody notices, and nothing is lost. */
export function shouldAutoApplyUpdate(page: ComingBack): boolean {
  const { shell, hiddenMs, ready, dialogOpen, losesWork } = page;
  return shell === 'android' && hiddenMs >= halfAnHour && ready && !dialogOpen && !losesWork;
}

export interface WorkOnPage {
  hasText: boolean;
  recording: boolean;
  /** The writes under way. */
  mutations: number;
}

/** Whether a restart now would lose what the user is doing. */
export function hasUnsavedWork({ hasText, recording, mutations }: WorkOnPage): boolean {
  return hasText || recording || mutations > 0;
}

const textFields = ['text', 'search', 'email', 'url', 'tel', 'password', 'number']
  .map((type) => `input[type="${type}"]`)
  .concat('input:not([type])', 'textarea')
  .join();

export function pageHasTypedText(page: Document): boolean {
  const fields = page.querySelectorAll<HTMLInputElement | HTMLTextAreaElement>(textFields);
  const editors = page.querySelectorAll('[contenteditable]:not([contenteditable="false"])');
  return (
    [...fields].some((field) => field.value !== '') ||
    [...editors].some((editor) => editor.textContent?.trim())
  );
}

export function pageHasDialog(page: Document): boolean {
  return page.querySelector('[role="dialog"], [role="alertdialog"], [aria-modal="true"]') !== null;
}
