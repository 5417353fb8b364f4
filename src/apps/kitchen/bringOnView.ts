/** Scrolls to a message far from the button that was pressed. Also used as the `ref` of a new notice. */
export function bringOnView(element: Element | null | undefined): void {
  element?.scrollIntoView({ block: 'center' });
}
